#include "systems/network/PlayerNews.h"
#include "engine/core/Text.h"
#include "engine/net/Net.h"
#include "engine/ui/Translations.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/Utils.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

REGISTER(PlayerNewsService, c) {
    c.remote("still_here", &PlayerNewsService::stillHere, FromMember)
        .remote("goodbye", &PlayerNewsService::goodbye, FromMember);
}

static std::vector<std::string> playersAt(int peerId) {
    std::vector<std::string> names;
    for (auto& member : Lobby->members)
        if (member->peerId == peerId)
            names.push_back(
                Utils::getPlayerName(Utils::decodePlayerId(member->playerId), peerId, member->deviceId));
    return names;
}

// Tells a text once for each player of a peer, with the player's name in place of "{}".
void PlayerNewsService::tellOfPlayersAt(int peerId, std::string_view key) {
    if (net().status() != Net::Status::Connected) return; // the end of a session has a message of its own
    std::string text;
    for (auto& name : playersAt(peerId))
        text += (text.empty() ? "" : "\n") + replaced(translated(key), "{}", name);
    if (!text.empty()) told(text);
}

PlayerNewsService::Line& PlayerNewsService::lineTo(int peerId) {
    return lines.try_emplace(peerId, Program::current->milliseconds()).first->second;
}

// ---- broken lines, which are noticed long before the connection ends ----

void PlayerNewsService::frame(double) {
    if (std::exchange(second, Program::current->milliseconds() / 1000) != second) listen();
}
// Called once a second. Only peers in a running stage are expected to answer: others may be loading.
void PlayerNewsService::listen() {
    constexpr int64_t SILENT_AFTER_MILLISECONDS = 3'000;
    remote(this, &PlayerNewsService::stillHere).to(Network->peersIn(SYNC_STATES));
    int64_t now = Program::current->milliseconds();
    for (auto& client : Network->clients) {
        Line& line = lineTo(client->peerId);
        if (!SYNC_STATES.has(Network->localConnectionState) || !SYNC_STATES.has(client->connectionState))
            line.heard = now;
        // Guests hear each other through the host, so its silence says nothing about the others.
        bool isDirect = Network->isServer() || client->peerId == HOST;
        int64_t silence = (isDirect ? now : lineTo(HOST).heard) - line.heard;
        if (silence >= SILENT_AFTER_MILLISECONDS && !std::exchange(line.isSilent, true))
            tellOfPlayersAt(client->peerId, "multiplayer.news.silent");
    }
}
void PlayerNewsService::stillHere() {
    Line& line = lineTo(net().sender());
    line.heard = Program::current->milliseconds();
    if (std::exchange(line.isSilent, false)) tellOfPlayersAt(net().sender(), "multiplayer.news.back");
}

// ---- the end ----

void PlayerNewsService::sayGoodbye() {
    bool keepsRun =
        Network->isServer() && StageManager->isInLevel() && SaveGame->allowSaving && SaveGame->isKept;
    if (Network->isServer() || Network->isAccepted())
        remote(this, &PlayerNewsService::goodbye, keepsRun).toAll();
    lines.clear();
}
void PlayerNewsService::goodbye(bool keepsRun) {
    int peer = net().sender();
    if (peer == HOST) {
        auto names = playersAt(HOST);
        std::string text = translated(keepsRun ? "multiplayer.hostleft.kept" : "multiplayer.hostleft");
        return Network->closeSession(replaced(text, "{}", names.empty() ? "Player 1" : names[0]), true);
    }
    if (!std::exchange(lineTo(peer).hasSaidGoodbye, true)) tellOfPlayersAt(peer, "multiplayer.news.left");
}
void PlayerNewsService::peerLeft(int peerId) {
    auto line = lines.extract(peerId);
    if (!line || !line.mapped().hasSaidGoodbye) tellOfPlayersAt(peerId, "multiplayer.news.lost");
}
