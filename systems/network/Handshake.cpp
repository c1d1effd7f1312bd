// Lets clients into a session. The host decides on a single request, before the client may do anything else.
// The client's title shows why it was refused.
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

void NetworkService::send_handshake_request() {
    PackedByteStream out;
    out.encode_u16(Version::NETWORK_VERSION);
    out.encode_var(Version::VERSION);
    out.encode_var(Platform->get_platform_id());
    out.encode_bool(GameWorld->is_crossplay_enabled());
    out.encode_var(active_mods);
    rpc_server(remote(this, &NetworkService::client_handshake_request, out.data));
}

// ---- the host decides ----

std::shared_ptr<Client> NetworkService::newcomer() const {
    auto found = std::ranges::find(newcomers, net().sender(), [](auto& client) { return client->peer_id; });
    return found == newcomers.end() ? nullptr : *found;
}

void NetworkService::client_handshake_request(Bytes request) {
    auto client = newcomer();
    if (!client || std::exchange(client->has_asked, true))
        return net().refuse("a request to join", "it has asked already");
    auto in = PackedByteStream::from_bytes(std::move(request));
    auto& told = client->handshake_data;
    told.network_version = in.decode_u16();
    if (told.network_version != Version::NETWORK_VERSION)
        return refuseVersion(*client); // the rest of the request may have another format
    told.version = in.decode_var().text();
    told.platform_id = in.decode_var().text();
    told.crossplay = in.decode_bool();
    told.mods = in.decode_var().text();
    if (!in.ok()) return net().refuse("a request to join", "malformed");

    auto reason = reasonToRefuse(*client);
    bool mayAsk =
        told.platform_id != Const::PLATFORM_ID_STEAM && told.platform_id != Const::PLATFORM_ID_DUMMY;
    if (told.mods != active_mods) {
        client->mods_mismatch(active_mods);
        cutOffIn(REFUSED_STAYS_SECONDS, *client);
    } else if (!reason.empty())
        refuse(*client, reason);
    else if (!GameWorld->is_crossplay_enabled() || told.crossplay ||
             told.platform_id == Platform->get_platform_id())
        admit(client);
    else if (mayAsk) {
        client->crossplay_dialog_pending = true;
        client->show_crossplay_system_popup();
        after(DECISION_SECONDS, [this, peer = client->peer_id] { cutOffIfSilent(peer, false); });
    } else
        refuse(*client, "multiplayer.error.clientcrossplaydisabled");
}

// Why the client may not join; empty if it may.
std::string NetworkService::reasonToRefuse(const Client& client) const {
    if (!GameWorld->is_crossplay_enabled() && multiplayer_mode != ONLINE_ENET &&
        client.handshake_data.platform_id != Platform->get_platform_id())
        return "multiplayer.error.hostcrossplaydisabled";

    // Clients that still choose their players, or decide about crossplay, count as one player each. Those
    // that have only connected don't count.
    auto decides = [](auto& other) { return other->crossplay_dialog_pending; };
    auto choosesStill = [](auto& other) {
        return Tarrows->get_peer(other->peer_id).getCount() == 0 && !Lobby->hasMemberOf(other->peer_id);
    };
    size_t deciding = size_t(std::ranges::count_if(newcomers, decides)),
           records = clients.size() + deciding + 1, // `+ 1`: the client itself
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
    net().announce(client->peer_id);
    sendStatesTo(*client);
    clients.push_back(client);
    client->accept_handshake(tick_count, GameWorld->is_crossplay_enabled());
}
void NetworkService::refuse(const Client& client, const std::string& reason) {
    Program::current->log.warn("turned away peer " + std::to_string(client.peer_id) + ": " + reason);
    client.reject_handshake(reason);
    cutOffIn(REFUSED_STAYS_SECONDS, client);
}
void NetworkService::refuseVersion(const Client& client) {
    refuse(client, replaced(translated("multiplayer.error.versionmismatch"), "{}", Version::VERSION));
}
// The request of older versions; always refused.
void NetworkService::set_handshake_info(bool, std::string, std::string, std::string, std::string, std::string,
                                        std::string) {
    if (auto client = newcomer(); client && !std::exchange(client->has_asked, true)) refuseVersion(*client);
}

// Disconnects a refused or silent client. Peer ids are never reused, so this can't hit another one.
void NetworkService::cutOffIn(double seconds, const Client& client) {
    after(seconds, [peer = client.peer_id] { net().cutOff(peer); });
}
void NetworkService::cutOffIfSilent(int peerId, bool mayDecideStill) {
    for (auto& client : newcomers) {
        if (client->peer_id != peerId || (mayDecideStill && client->crossplay_dialog_pending)) continue;
        Program::current->log.warn("cut off peer " + std::to_string(peerId) + ": it was silent");
        net().cutOff(peerId);
    }
}

// ---- the host's answer reaches the client ----

void NetworkService::remote_accept_handshake(int64_t ticks, bool) {
    tick_count = ticks;
    isLetIn = true;
    update_local_connection_state(CONNECTING);
}
void NetworkService::remote_reject_handshake(std::string reason) { close_session(reason); }
void NetworkService::remote_mods_mismatch(std::string expected) {
    std::string mods = replaced(expected, ",", "\n");
    close_session("multiplayer.error.modsmismatched", false,
                  mods.empty() ? "multiplayer.error.nomods" : mods);
}

// ---- crossplay is off on a console: its system asks the player ----

void NetworkService::remote_show_crossplay_system_popup() { askAboutCrossplay(); }
Task NetworkService::askAboutCrossplay() {
    co_await until([] { return StageManager->isInLoading(); });
    if (auto stage = as<JoiningStage>(StageManager->currentStage)) stage->waitForPlayer(true);
    Program::current->log.info("Openning crossplay resolution system popup");
    Platform->check_crossplay_privilege([this](bool activated) {
        later([this, activated] { network_finish_show_crossplay_system_popup(activated); });
    });
}
void NetworkService::network_finish_show_crossplay_system_popup(bool activated) {
    if (!StageManager->isInLoading()) return; // the player has cancelled
    as<JoiningStage>(StageManager->currentStage)->waitForPlayer(false);
    Program::current->log.info(std::string("Closed crossplay resolution system popup with ") +
                               (activated ? "true" : "false"));
    rpc_server(remote(this, &NetworkService::finish_show_crossplay_system_popup, activated));
}

void NetworkService::finish_show_crossplay_system_popup(bool activated) {
    auto client = newcomer();
    if (!client || !std::exchange(client->crossplay_dialog_pending, false))
        return net().refuse("an answer about crossplay", "nobody asked");
    client->handshake_data.crossplay = activated;
    if (activated)
        admit(client);
    else
        refuse(*client, "multiplayer.error.clientcrossplaydisabled");
}

// ---- joining a running level ----

void NetworkService::finish_device_selection(std::vector<int> device_ids, std::vector<std::string> player_ids,
                                             std::string cloud_id, std::string platform_id,
                                             std::vector<std::string> platform_user_ids,
                                             std::vector<std::string> platform_user_names) {
    int sender = net().sender();
    if (!is_server() || !StageManager->isInLevel())
        return net().refuse("the end of a device selection", "no level runs");
    if (Lobby->hasMemberOf(sender)) return; // a new run has begun, which already has a place for this client
    Client* client = get_client(sender);
    bool taken =
        std::ranges::any_of(player_ids, [](auto& id) { return bool(Lobby->get_member_by_player_id(id)); });
    if (taken) return refuse(*client, "multiplayer.error.tarrowtaken");

    size_t before = Lobby->members.size();
    Lobby->add_bulk(sender, device_ids, player_ids, cloud_id, platform_id, platform_user_ids,
                    platform_user_names);
    if (Lobby->members.size() == before) return net().refuse("the end of a device selection", "malformed");
    client->start_stage("stages/landing/clientlanding", {Level->loadout->to_bytes(), Level->levelSeed, true});
}
