/*
 * Turns wishes to host, join or search into questions for the lobby server and polls the open ones
 * each frame, so that answers arrive later through callbacks. Opening or joining a lobby makes a
 * new `news` object, which is shared with the connection given to Network. From then on `frame`
 * watches it: a new code leads to a lobby at the store, and a lost connection ends the game or
 * moves it to the local network.
 */
#include "systems/network/OnlineLobbies.h"
#include "engine/core/Text.h"
#include "engine/net/LobbyServer.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/platform/Platform.h"

REGISTER(OnlineLobbiesService, c) { c.field("lobbyServer", &OnlineLobbiesService::lobbyServer); }

namespace {
constexpr const char* FILE_NAME = "lobby-server.txt";
const Folder& folder() { return Program::current->settings.files.player; }
// The lambda keeps its own copy of the address, as it runs after the argument may be gone. An
// empty address gives an empty door, which `ask`, `open` and `join` test for.
LobbyDoor doorTo(const std::string& server) {
    if (server.empty()) return {};
    return [server] { return enetClient(server, LOBBY_PORT); };
}
// An invitation is "id@server", as friends may use another lobby server. The server is left out if it runs on
// this machine, as friends couldn't reach it by this address.
constexpr char AT = '@';
std::string invitationTo(const std::string& lobby, const std::string& server) {
    bool isHere = server.empty() || server == "localhost" || server.starts_with("127.");
    return isHere ? lobby : lobby + AT + server;
}
} // namespace

void OnlineLobbiesService::onBuilt() {
    setServer(folder().readText(FILE_NAME).value_or(""));
    Platform->crossplayLobbyJoined.connect(this, &OnlineLobbiesService::join);
    Platform->joinLobbyFailed.connect(this, [](const std::string& why) {
        if (Network->inCrossplayGame()) return Logger->warn(why); // only the store's lobby has failed
        Network->displayError(why, "multiplayer.error.lobby.join");
    });
}
void OnlineLobbiesService::setServer(const std::string& typed) {
    std::string next = trimmed(typed);
    // Clearing the typed address brings back the one of the build. A first start without a saved
    // file takes this way too.
    if (next.empty()) next = lobbyServer;
    if (next == address) return;
    address = next;
    folder().writeText(FILE_NAME, address);
    door = doorTo(address);
}

void OnlineLobbiesService::ask(const Dict& question, Answer answered, bool isPlayers) {
    // Without a door the callback runs at once, inside this call, so callbacks must cope with an
    // empty answer.
    if (!door) return answered({});
    questions.push_back({std::make_unique<LobbyQuestion>(door, question), std::move(answered), isPlayers});
}
void OnlineLobbiesService::giveUp() {
    // The entries stay in the list, so the indexes in `frame` remain valid even if a callback
    // cancels.
    for (auto& question : questions)
        if (question.isPlayers) question.answered = nullptr;
}

void OnlineLobbiesService::host() {
    // The list is asked for only to learn whether the server answers. `hosted` doesn't wait for
    // the lobby's code, which `frame` picks up from `news`.
    ask({{"list", true}}, [this](const Dict& answer) {
        if (!answer.has("lobbies")) return hostFailed("network.error.offline");
        open();
        hosted();
    });
}
void OnlineLobbiesService::open() {
    if (!door) return Network->displayError("no lobby server is set", "network.error.offline");
    std::string name = Platform->getUsername();
    bool isPublic = Platform->getCloudLobbyAccessPolicy() == PlatformFacade::LobbyAccess::LOBBY_PUBLIC;
    news = std::make_shared<LobbyNews>();
    goesOnWithout = false;
    Network->host(lobbyHost(door,
                            {{"open", name.empty() ? translated("multiplayer.host.unnamed") : name},
                             {"version", GameWorld->version},
                             {"public", isPublic}},
                            news),
                  ONLINE_CROSSPLAY);
}

void OnlineLobbiesService::openAgain() {
    if (!door) return void(Network->createEnetHost());
    open();
    // Must follow `open`, which resets it to false.
    goesOnWithout = true;
}

void OnlineLobbiesService::joinFromCode(const std::string& code) {
    ask({{"code", code}}, [this, code](const Dict& answer) {
        // An empty answer lacks an id too, so it is tested first and reported as offline, not as a
        // wrong code.
        if (answer.empty()) return joinCodeFailed("network.error.offline");
        if (answer.has("wait")) return joinCodeFailed("multiplayer.error.joincodewait");
        if (!answer.has("id")) return joinCodeFailed("multiplayer.error.joincodefailed");
        join(answer.get("id").text());
        joinCode = code;
    });
}
void OnlineLobbiesService::join(const std::string& invitation) {
    // For "K7@play" `end` is 2, which gives the lobby "K7" and the server "play". Without an @,
    // `end` is the length and the server stays empty; the second `min` then keeps `substr` from
    // throwing.
    size_t end = std::min(invitation.find(AT), invitation.size());
    std::string lobby = invitation.substr(0, end),
                server = invitation.substr(std::min(end + 1, invitation.size()));
    LobbyDoor way = server.empty() || server == address ? door : doorTo(server);
    if (!way) return Network->displayError("no lobby server is set", "network.error.offline");
    news = std::make_shared<LobbyNews>();
    Network->join(lobbyGuest(way, lobby, news), ONLINE_CROSSPLAY);
}

void OnlineLobbiesService::getXuidFromEntityId(const std::string& cloudId,
                                               std::function<void(std::string)> answered) {
    if (auto known = xuidCache.find(cloudId); known != xuidCache.end()) return answered(known->second);
    auto take = [this, cloudId, answered = std::move(answered)](const Dict& answer) {
        if (!answer.has("xuid")) return;
        int64_t number = answer.get("xuid").whole();
        std::string text = formatted("%x", number);
        // Zero isn't kept, so such a player is asked for again next time.
        if (number != 0) xuidCache[cloudId] = text;
        answered(text);
    };
    ask({{"xuid", cloudId}}, take, false);
}

void OnlineLobbiesService::find() {
    auto tell = [](const Dict& answer) {
        Platform->lobbySearchComplete();
        for (auto& lobby : answer.get("lobbies").list()) Platform->lobbyFound(lobby.dict());
    };
    ask({{"list", true}}, tell, false);
}

void OnlineLobbiesService::frame(double) {
    // Each callback is moved out before it runs, as a new question may relocate the vector's
    // elements. The emptied field also marks the question as answered.
    for (size_t i = 0; i < questions.size(); ++i) // by index, as an answer may add another question
        if (questions[i].answered)
            if (auto answer = questions[i].way->answer())
                std::exchange(questions[i].answered, nullptr)(*answer);
    std::erase_if(questions, [](auto& each) { return !each.answered && !each.way->leaves(); });
    if (!news) return;
    if (!Network->inCrossplayGame()) return leave();
    // `joinCode` holds the code handled last, so the store's lobby is requested once per code and
    // not in every frame.
    if (!news->code.empty() && joinCode != news->code) {
        joinCode = news->code;
        // Opens a lobby at the store too, so that friends find the game there.
        Platform->createCrossplayLobby(invitationTo(news->id, address));
    }
    if (!news->lost) return;
    // Read before `leave`, which drops `news`. If no code ever came, a loaded run can still move
    // to the local network; a host that loses a lobby with a code saves and ends instead.
    bool isHost = Network->isServer(), stood = !news->code.empty();
    leave();
    if (isHost && !stood && goesOnWithout) return void(Network->createEnetHost());
    if (isHost) SaveGame->saveRollingSavegame(true); // the run can then be continued later
    Network->displayError("the way over the lobby server has ended",
                          isHost ? "network.error.offline" : "multiplayer.error.lobby.join");
}
void OnlineLobbiesService::leave() {
    news.reset();
    joinCode.clear();
}
