/*
 * Turns the game's platform calls into calls of a StoreClient and sends the results back as
 * signals of Platform. `init` starts the store and reads the user and the record; achievements and
 * statistics are then answered from `record` and reach the store only through `storeStats`. A
 * lobby carries a connection text in its data: if it is empty, players meet through the store's
 * own transport, otherwise through the crossplay connection. `activeLobbyId` remembers which lobby
 * to leave.
 */
#include "systems/platform/StoreFacade.h"
#include "engine/io/System.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/platform/CloudServices.h"
#include "systems/platform/Platform.h"
#include "systems/telemetry/Backend.h"
#include <set>

REGISTER(StoreFacade, c) {}

void StoreFacade::init() {
    // If the store doesn't start, the rest is skipped: the user keeps id 0 and an empty name,
    // `record` stays empty and invitations aren't followed.
    if (auto fault = API->start(); !fault.empty())
        return Logger->error("The store failed to initialize: " + fault, "StoreFacade.init");
    user = API->user();
    record = API->record();
    API->joinRequested.connect(this, [this](int64_t lobby) { follow(lobby); });
    // A branch can have a title id of its own. It must be set before `loginToCloud`, which passes
    // on `Backend->titleId`.
    if (auto own = Backend->titleIdsByBranch.find(API->branch())) {
        Backend->titleId = own->text();
        Logger->info("Changing title id to " + Backend->titleId);
    }
}
std::string StoreFacade::getFriendPersonaName(int64_t id) const {
    for (auto& each : API->friends())
        if (each.id == id) return each.name;
    return "";
}
void StoreFacade::openWebPage(Id address) { openWebAddress(address); }

// ---- achievements and statistics ----

void StoreFacade::set(const char* part, Id name, const Value& value) {
    // One part is taken out, changed and put back, so the other part of `record` is untouched.
    Dict all = record.get(part).dict();
    all.set(name, value);
    record.set(part, all);
}
Dict StoreFacade::getAchievement(Id name) {
    return {{"ret", true}, {"achieved", bool(record.get("achievements").dict().get(name))}};
}
// Asks for the old state before it sets the new one, so that `medalEarned` is sent only the first
// time.
bool StoreFacade::unlockAchievement(Id name) {
    // The game shows the achievement itself, as the store has no overlay for it.
    if (!getAchievement(name).get("achieved")) Platform->medalEarned(name);
    set("achievements", name, true);
    return true;
}
bool StoreFacade::setStat(Id name, int64_t value) { return set("stats", name, value), true; }
// Unlike single changes, this is handed to the store at once.
void StoreFacade::resetAllStatsAndAchievements() {
    record.clear();
    storeStats();
}

// ---- leaderboards of earlier seasons ----

void StoreFacade::findLegacyLeaderboard(Id board) {
    Platform->legacyLeaderboardFound(board, API->findBoard(board));
}
// `kind` is the number of a StoreClient::Rows value: 0 is TOP, 1 AROUND_USER, 2 FRIENDS. The
// signal is sent before this returns.
void StoreFacade::downloadLegacyLeaderboardEntries(int start, int end, int kind, int64_t board) {
    Platform->legacyLeaderboardLoaded(board, API->boardRows(board, StoreClient::Rows(kind), start, end));
}

// ---- lobbies ----

void StoreFacade::loginToCloud() {
    CloudServices->loginWithCustomId(getUserId(), Backend->titleId, getUsername());
}
// Both kinds of lobby are opened here. `activeLobbyId` changes only once the store has given a
// lobby, so a failure leaves it as it was.
bool StoreFacade::openLobby(const std::string& connection) {
    int64_t lobby = API->createLobby(Options->maximumPlayerCount);
    if (lobby == 0) return false;
    activeLobbyId = lobby;
    API->setLobbyData(
        lobby, {{"name", getUsername()}, {"version", GameWorld->version}, {"connection_string", connection}});
    return true;
}
void StoreFacade::createPlatformLobby() {
    // The empty connection text tells `joinLobby` on the friend's side to use the store's
    // transport.
    if (!openLobby("")) return Network->displayError("no store lobby", "multiplayer.error.lobby.host");
    Network->host(API->hostLobby(activeLobbyId), ONLINE_PLATFORM);
}
// If the store's lobby fails, the game continues: friends can still type the code.
void StoreFacade::createCrossplayLobby(Id connection) {
    if (!openLobby(connection)) Platform->joinLobbyFailed("no store lobby");
}

void StoreFacade::joinLobby(Id id) {
    int64_t lobby = std::strtoll(id.c_str(), nullptr, 10);
    int code = API->joinLobby(lobby);
    if (code != StoreClient::LOBBY_JOINED)
        return Platform->joinLobbyFailed(getLobbyJoinResponseMessage(code));
    // The player hosts this lobby, so there is no other host to connect to.
    if (API->lobbyHost(lobby) == user.id) return;
    activeLobbyId = lobby;
    // A crossplay lobby only hands over this text: the game then joins through that connection,
    // not through the store's transport.
    std::string connection = API->lobbyData(lobby).get("connection_string").text();
    if (!connection.empty()) return Platform->crossplayLobbyJoined(connection);
    Network->join(API->enterLobby(lobby), ONLINE_PLATFORM);
}
void StoreFacade::leaveLobby() {
    // The id becomes -1 as it is handed over, so a second call does nothing.
    if (activeLobbyId != -1) API->leaveLobby(std::exchange(activeLobbyId, -1));
}

// Accepts an invitation: saves the present run, ends the session, which leads to the title, and then joins.
Task StoreFacade::follow(int64_t lobby) {
    // The run has to be saved while the level is still there, so before the session is closed.
    if (StageManager->isInLevel()) SaveGame->saveRollingSavegame(true);
    if (!StageManager->isInTitle()) Network->closeSession();
    // Joining in the middle of a change of stage would mix the old session with the new one, so
    // both conditions must hold.
    co_await until([] { return StageManager->isInTitle() && !StageManager->isSwitchingStage(); });
    joinLobby(std::to_string(lobby));
}

void StoreFacade::findLobbies() {
    // Sent first, as Platform promises that `lobbyFound` follows it.
    Platform->lobbySearchComplete();
    std::set<int64_t> told; // friends may be in the same lobby: list it once
    for (auto& each : API->friends()) {
        if (!each.isOnline || !each.playsThis || each.lobby == 0) continue;
        Dict data = API->lobbyData(each.lobby);
        // `told` is asked last, as `insert` also records the lobby: of two friends in lobby 7, the
        // first gets it listed and the second is passed over.
        if (data.empty() || API->lobbyHost(each.lobby) == user.id || !told.insert(each.lobby).second)
            continue;
        Platform->lobbyFound(Dict{{"id", std::to_string(each.lobby)},
                                  {"name", data.get("name")},
                                  {"version", data.get("version")}});
    }
}

// Codes without a text of their own, such as 0 or 12 to 14, get the default answer.
std::string StoreFacade::getLobbyJoinResponseMessage(int code) {
    switch (code) {
    case 1: return "Success.";
    case 2: return "Chat doesn't exist (probably closed).";
    case 3: return "General Denied - You don't have the permissions needed to join the chat.";
    case 4: return "Chat room has reached its maximum size.";
    case 5: return "Unexpected Error.";
    case 6: return "You are banned from this chat room and may not join.";
    case 7: return "Joining this chat is not allowed because you are a limited user (no value on account).";
    case 8: return "Attempt to join a clan chat when the clan is locked or disabled.";
    case 9: return "Attempt to join a chat when the user has a community lock on their account.";
    case 10: return "Join failed - a user that is in the chat has blocked you from joining.";
    case 11: return "Join failed - you have blocked a user that is already in the chat.";
    case 15: return "Join failed - too many join attempts in a very short period of time.";
    default: return "Unknown response code.";
    }
}
