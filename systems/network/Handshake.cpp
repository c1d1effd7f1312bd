// Lets clients into a session. The host decides on a single request, before the client may do anything else.
// A refused client returns to the title, which shows the reason.
#include "engine/core/Text.h"
#include "engine/net/Net.h"
#include "engine/scene/Timer.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/Version.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/network/Joining.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include <algorithm>

namespace {
constexpr double REFUSED_STAYS_SECONDS = 2; // then the host disconnects a refused client
constexpr double DECISION_SECONDS = 120;    // time for a player to answer a dialog
constexpr size_t MOST_PLAYERS = Const::MAX_NMB_OF_PLAYERS;
} // namespace

// ---- a client asks ----

void NetworkService::sendHandshakeRequest() {
    PackedByteStream out;
    out.encodeU16(Version::NETWORK_VERSION);
    out.encodeVar(Version::VERSION);
    out.encodeVar(Platform->getPlatformId());
    out.encodeBool(GameWorld->isCrossplayEnabled());
    out.encodeVar(activeMods);
    rpcServer(remote(this, &NetworkService::clientHandshakeRequest, out.data));
}

// ---- the host decides ----

std::shared_ptr<Client> NetworkService::newcomer() const {
    auto found = std::ranges::find(newcomers, net().sender(), [](auto& client) { return client->peerId; });
    return found == newcomers.end() ? nullptr : *found;
}

void NetworkService::clientHandshakeRequest(Bytes request) {
    auto client = newcomer();
    if (!client || std::exchange(client->hasAsked, true))
        return net().refuse("a request to join", "it has asked already");
    auto in = PackedByteStream::fromBytes(std::move(request));
    auto& told = client->handshakeData;
    told.networkVersion = in.decodeU16();
    if (told.networkVersion != Version::NETWORK_VERSION)
        return refuseVersion(*client); // the rest of the request may have another format
    told.version = in.decodeVar().text();
    told.platformId = in.decodeVar().text();
    told.crossplay = in.decodeBool();
    told.mods = in.decodeVar().text();
    if (!in.ok()) return net().refuse("a request to join", "malformed");

    auto reason = reasonToRefuse(*client);
    bool mayAsk = told.platformId != Const::PLATFORM_ID_STEAM && told.platformId != Const::PLATFORM_ID_DUMMY;
    if (told.mods != activeMods) {
        client->modsMismatch(activeMods);
        cutOffIn(REFUSED_STAYS_SECONDS, *client);
    } else if (!reason.empty())
        refuse(*client, reason);
    else if (!GameWorld->isCrossplayEnabled() || told.crossplay ||
             told.platformId == Platform->getPlatformId())
        admit(client);
    else if (mayAsk) {
        client->crossplayDialogPending = true;
        client->showCrossplaySystemPopup();
        after(DECISION_SECONDS, [this, peer = client->peerId] { cutOffIfSilent(peer, false); });
    } else
        refuse(*client, "multiplayer.error.clientcrossplaydisabled");
}

// Why the client may not join; empty if it may.
std::string NetworkService::reasonToRefuse(const Client& client) const {
    if (!GameWorld->isCrossplayEnabled() && multiplayerMode != ONLINE_ENET &&
        client.handshakeData.platformId != Platform->getPlatformId())
        return "multiplayer.error.hostcrossplaydisabled";

    // Clients that still choose their players, or decide about crossplay, count as one player each. Those
    // that have only connected don't count.
    auto decides = [](auto& other) { return other->crossplayDialogPending; };
    auto choosesStill = [](auto& other) {
        return Tarrows->getPeer(other->peerId).getCount() == 0 && !Lobby->hasMemberOf(other->peerId);
    };
    size_t deciding = size_t(std::ranges::count_if(newcomers, decides)),
           records = clients.size() + deciding + 1, // `+ 1`: the host
        expected = Lobby->members.size() + deciding + size_t(std::ranges::count_if(clients, choosesStill));
    if (records >= MOST_PLAYERS || expected >= MOST_PLAYERS) return "multiplayer.error.lobbyfull";

    // The number of Tarrows is fixed once a run has begun.
    if (StageManager->isInLevel() || StageManager->isInDeviceSelection()) {
        size_t places = Level->loadout->tarrowTemplates.size();
        if (records + 1 > places || Tarrows->all.getCount() >= places) return "multiplayer.error.lobbyfull";
    }
    if (StageManager->isSwitchingStage() || StageManager->isInLanding()) return "multiplayer.error.lobbyfull";
    if (StageManager->isInResolvedLevel()) return "multiplayer.error.gameresolved";
    return "";
}

void NetworkService::admit(std::shared_ptr<Client> client) {
    std::erase(newcomers, client);
    net().announce(client->peerId);
    sendStatesTo(*client);
    clients.push_back(client);
    client->acceptHandshake(tickCount, GameWorld->isCrossplayEnabled());
}
void NetworkService::refuse(const Client& client, const std::string& reason) {
    Program::current->log.warn("turned away peer " + std::to_string(client.peerId) + ": " + reason);
    client.rejectHandshake(reason);
    cutOffIn(REFUSED_STAYS_SECONDS, client);
}
void NetworkService::refuseVersion(const Client& client) {
    refuse(client, replaced(translated("multiplayer.error.versionmismatch"), "{}", Version::VERSION));
}
// The request of older versions; always refused.
void NetworkService::setHandshakeInfo(bool, std::string, std::string, std::string, std::string, std::string,
                                      std::string) {
    if (auto client = newcomer(); client && !std::exchange(client->hasAsked, true)) refuseVersion(*client);
}

// Disconnects a refused client later, so that the reason still reaches it. Its peer id isn't given to another
// client before that.
void NetworkService::cutOffIn(double seconds, const Client& client) {
    after(seconds, [peer = client.peerId] { net().cutOff(peer); });
}
void NetworkService::cutOffIfSilent(int peerId, bool mayDecideStill) {
    for (auto& client : newcomers) {
        if (client->peerId != peerId || (mayDecideStill && client->crossplayDialogPending)) continue;
        Program::current->log.warn("cut off peer " + std::to_string(peerId) + ": it was silent");
        net().cutOff(peerId);
    }
}

// ---- the host's answer reaches the client ----

void NetworkService::remoteAcceptHandshake(int64_t ticks, bool) {
    tickCount = ticks;
    isLetIn = true;
    updateLocalConnectionState(CONNECTING);
}
void NetworkService::remoteRejectHandshake(std::string reason) { closeSession(reason); }
void NetworkService::remoteModsMismatch(std::string expected) {
    std::string mods = replaced(expected, ",", "\n");
    closeSession("multiplayer.error.modsmismatched", false, mods.empty() ? "multiplayer.error.nomods" : mods);
}

// ---- crossplay is off on a console: its system asks the player ----

void NetworkService::remoteShowCrossplaySystemPopup() { askAboutCrossplay(); }
Task NetworkService::askAboutCrossplay() {
    co_await until([] { return StageManager->isInLoading(); });
    if (auto stage = as<JoiningStage>(StageManager->currentStage)) stage->waitForPlayer(true);
    Program::current->log.info("Openning crossplay resolution system popup");
    Platform->checkCrossplayPrivilege([this](bool activated) {
        later([this, activated] { networkFinishShowCrossplaySystemPopup(activated); });
    });
}
void NetworkService::networkFinishShowCrossplaySystemPopup(bool activated) {
    if (!StageManager->isInLoading()) return; // the player has cancelled
    as<JoiningStage>(StageManager->currentStage)->waitForPlayer(false);
    Program::current->log.info(std::string("Closed crossplay resolution system popup with ") +
                               (activated ? "true" : "false"));
    rpcServer(remote(this, &NetworkService::finishShowCrossplaySystemPopup, activated));
}

void NetworkService::finishShowCrossplaySystemPopup(bool activated) {
    auto client = newcomer();
    if (!client || !std::exchange(client->crossplayDialogPending, false))
        return net().refuse("an answer about crossplay", "nobody asked");
    client->handshakeData.crossplay = activated;
    // While the player decided, a run may have begun, or the last place may have been taken.
    std::string reason = activated ? reasonToRefuse(*client) : "multiplayer.error.clientcrossplaydisabled";
    reason.empty() ? admit(client) : refuse(*client, reason);
}

// ---- joining a running level ----

void NetworkService::finishDeviceSelection(std::vector<int> deviceIds, std::vector<std::string> playerIds,
                                           std::string cloudId, std::string platformId,
                                           std::vector<std::string> platformUserIds,
                                           std::vector<std::string> platformUserNames) {
    int sender = net().sender();
    if (!isServer() || !StageManager->isInLevel())
        return net().refuse("the end of a device selection", "no level runs");
    if (Lobby->hasMemberOf(sender)) return; // a new run has begun, which already has a place for this client
    Client* client = getClient(sender);
    bool taken =
        std::ranges::any_of(playerIds, [](auto& id) { return bool(Lobby->getMemberByPlayerId(id)); });
    if (taken) return refuse(*client, "multiplayer.error.tarrowtaken");

    size_t before = Lobby->members.size();
    Lobby->addBulk(sender, deviceIds, playerIds, cloudId, platformId, platformUserIds, platformUserNames);
    if (Lobby->members.size() == before) return net().refuse("the end of a device selection", "malformed");
    client->startStage("stages/landing/clientlanding", {Level->loadout->toBytes(), Level->levelSeed, true});
}
