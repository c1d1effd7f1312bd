// Friends of a store find each other's games and invite each other.
#include "systems/network/Lobby.h"
#include "systems/platform/Platform.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"
#include "systems/telemetry/Backend.h"
#include "tests/Session.h"
#include "tests/io/temporary.h"
#include "tests/level/Night.h"
#include <unistd.h>

namespace {
// Platform is that of the game entered last, so the right game must be entered or newly made
// before this is called. Games that pass the same folder share one store, in which the name tells
// the players apart.
StoreFacade* openStore(const std::string& folder, const std::string& name) {
    auto facade = make<StoreFacade>();
    facade->API = std::make_unique<TrialStore>(folder, name);
    Platform->setFacade(facade);
    facade->init();
    return facade;
}
struct Friend : Game {
    Friend(const std::string& folder, const std::string& name, uint64_t seed) : Game(seed) {
        makeServices(*this);
        facade = openStore(folder, name);
        Platform->lobbyFound.connect(
            facade, [this](const Dict& lobby) { found.push_back(lobby.get("name").text()); });
        Platform->crossplayLobbyJoined.connect(facade, [this](const std::string& to) { connection = to; });
    }
    // The answers are read right after the call, so this relies on findLobbies() emitting
    // lobbyFound before it returns. The player's game stays entered afterwards: a test that goes
    // on with somebody else must enter that game first.
    std::vector<std::string> search() {
        enter();
        found.clear();
        Platform->findLobbies();
        return found;
    }
    StoreFacade* facade = nullptr;
    std::vector<std::string> found;
    // Isn't cleared between joins, so an empty text means that no crossplay lobby has been joined
    // since the start.
    std::string connection;
};
using Names = std::vector<std::string>;

// A store whose friends and answers are set by the test.
class ScriptedStore : public StoreClient {
public:
    std::vector<User> all;
    std::map<int64_t, Dict> lobbies;
    // joinLobby() returns this for any lobby, so a test sets it before the join that it is meant
    // for.
    int answer = LOBBY_JOINED;
    std::string start() override { return ""; }
    void dispatch() override {}
    // The last number is the lobby that the user is in. The player sits in lobby 10, which by
    // lobbyHost() is the player's own.
    User user() const override { return {1, "Own", true, true, 10}; }
    std::vector<User> friends() const override { return all; }
    int64_t createLobby(int) override { return 0; }
    void setLobbyData(int64_t, const Dict&) override {}
    // An unknown lobby yields an empty Dict. The map can't be read with [] here, since that would
    // insert an entry and the method is const.
    Dict lobbyData(int64_t lobby) const override {
        return lobbies.contains(lobby) ? lobbies.at(lobby) : Dict();
    }
    // Lobbies are numbered as ten times the id of their host: 60 / 10 = 6, so lobby 60 belongs to
    // user 6, whoever else is in it.
    int64_t lobbyHost(int64_t lobby) const override { return lobby / 10; }
    int joinLobby(int64_t) override { return answer; }
    void leaveLobby(int64_t) override {}
    void invite(const std::string&, int64_t) override {}
    TransportPtr hostLobby(int64_t) override { return offline(); }
    TransportPtr enterLobby(int64_t) override { return notAvailable(TransportKind::Store); }
    void createItem() override {}
    void updateItem(const Item&) override {}
    std::pair<int64_t, int64_t> updateProgress() const override { return {}; }
    Dict record() const override { return {}; }
    bool keepRecord(const Dict&) override { return true; }
};
} // namespace

TEST_CASE("only friends with an open game are listed, and each refusal to join has its text") {
    Game game;
    makeServices(game);
    auto store = std::make_unique<ScriptedStore>();
    // Moving the pointer into the facade leaves the object where it is, so this reference stays
    // valid and the test can change friends and answers later.
    ScriptedStore& it = *store;
    auto facade = make<StoreFacade>();
    facade->API = std::move(store);
    Platform->setFacade(facade);
    facade->init();
    using User = StoreClient::User;
    // Users 5 and 6 meet all conditions; each of the others misses one. 2 is offline, 3 plays
    // something else, 4 has lobby 0, 7 is a guest in the lobby of 6, and 8 is in the player's own
    // lobby 10.
    it.all = {User{2, "Offline", false, true, 20},   User{3, "In another game", true, false, 30},
              User{4, "In no lobby", true, true, 0}, User{5, "Store-only", true, true, 50},
              User{6, "Crossplay", true, true, 60},  User{7, "With somebody else", true, true, 60},
              User{8, "With me", true, true, 10}};
    // Lobbies 20 and 30 get data as well, so their users can't be left out merely because their
    // lobby is empty.
    for (auto& each : it.all) it.lobbies[each.id * 10] = {{"name", each.name}, {"version", "v1"}};
    // This text is what sets a crossplay lobby apart: joining 60 hands it to crossplayLobbyJoined,
    // while joining 50, which has none, goes through the store's own transport.
    it.lobbies[60].set("connection_string", "the way");
    Names found;
    Platform->lobbyFound.connect(facade,
                                 [&](const Dict& lobby) { found.push_back(lobby.get("name").text()); });
    Platform->findLobbies();
    // The names come from the lobbies, not from the users. If user 7 were listed too, "Crossplay"
    // would appear twice.
    CHECK(found == Names{"Store-only", "Crossplay"});

    std::string connection, refused;
    Platform->crossplayLobbyJoined.connect(facade, [&](const std::string& to) { connection = to; });
    Platform->joinLobby("60");
    CHECK(connection == "the way");
    Platform->joinLobby("10"); // the player's own lobby
    CHECK(Network->isOfflineMode());
    Platform->joinLobby("50");
    CHECK(Network->multiplayerMode == ONLINE_PLATFORM);
    // The scripted store offers no transport, so joining lobby 50 may leave errors. They are taken
    // here so that the loop counts only its own.
    game.takeErrors();
    Platform->joinLobbyFailed.connect(facade, [&](const std::string& why) { refused = why; });
    // 12 has no text of its own and gets the one for unknown codes.
    for (int code : {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 15}) {
        it.answer = code;
        Platform->joinLobby("50");
        CAPTURE(code);
        CHECK(refused == StoreFacade::getLobbyJoinResponseMessage(code));
        game.seconds(2);
        CHECK(StageManager->isInTitle());
        // Taking the errors also empties the list, so every code has to cause exactly one.
        CHECK(game.takeErrors().size() == 1);
    }
    CHECK(Backend->titleId == "kolv");
}

TEST_CASE("a friend's game in the store is listed while it is open, and can be joined") {
    TemporaryFolder store;
    Friend anna(store.path, "Anna", 1), ben(store.path, "Ben", 2);
    CHECK(ben.search().empty()); // Anna is in no lobby
    anna.enter();
    Platform->createCrossplayLobby("the way");
    CHECK(anna.search().empty()); // a player's own lobby isn't listed
    CHECK(ben.search() == Names{"Anna"});
    // joinLobby() takes the number as text, so Anna's lobby is read from her store client and
    // converted once for all joins below.
    auto lobby = std::to_string(anna.facade->API->user().lobby);
    anna.enter();
    Platform->joinLobby(lobby);
    CHECK(anna.connection.empty());
    ben.enter();
    Platform->joinLobby(lobby);
    CHECK(ben.connection == "the way");
    CHECK(ben.takeErrors().size() == 1);  // Ben doesn't know the lobby server
    CHECK(ben.search() == Names{"Anna"}); // listed once, however many players are in it

    anna.enter();
    Platform->leaveLobby();
    // Ben joined this lobby before, yet it is no longer listed once its host has left.
    CHECK(ben.search().empty());
    ben.enter();
    Platform->joinLobby(lobby);
    CHECK(ben.takeErrors().size() == 1);
    CHECK(StoreFacade::getLobbyJoinResponseMessage(15).ends_with("short period of time."));
    CHECK(StoreFacade::getLobbyJoinResponseMessage(12) == "Unknown response code.");

    Folder(store.path).writeText("branch", "console-reference"); // as on the machines of testers
    Friend tester(store.path, "Dora", 5);
    // Backend is that of the tester, the game made last. The branch file must exist before that
    // game starts, and is removed again so that the players below start without it.
    CHECK(Backend->titleId == "kolv-dev");
    Folder(store.path).remove("branch");

    ben.enter();
    CHECK(Platform->unlockAchievement("MINE_ALL"));
    CHECK(Platform->storeStats());
    // The second Ben is a new game that shares only folder and name with the first, so the
    // achievement must come from the store. Cleo was made last and is therefore the game that the
    // next line asks.
    Friend again(store.path, "Ben", 3), other(store.path, "Cleo", 4);
    CHECK_FALSE(bool(Platform->getAchievement("MINE_ALL").get("achieved")));
    again.enter();
    CHECK(bool(Platform->getAchievement("MINE_ALL").get("achieved")));
}

TEST_CASE("an accepted invitation leads from the player's own hall into the friend's") {
    TemporaryFolder store;
    Friend anna(store.path, "Anna", 1), ben(store.path, "Ben", 2);
    for (Friend* each : {&anna, &ben}) {
        each->enter();
        // Only Anna opens a lobby. Ben waits in a hall of his own without one, which he has to
        // leave for hers.
        if (each == &anna) Platform->createPlatformLobby();
        StageManager->startStage("stages/loadout/multiplayerloadout");
        each->seconds(1);
    }
    anna.enter();
    REQUIRE(Network->multiplayerMode == ONLINE_PLATFORM);
    anna.facade->API->invite("Ben", anna.facade->API->user().lobby);
    // Being in a hall proves nothing, as Ben starts in one. The online mode and the one client,
    // Anna, show that the hall is hers.
    auto isThere = [&] {
        ben.enter();
        return Network->multiplayerMode == ONLINE_PLATFORM && StageManager->isInLoadout() &&
               Network->clients.size() == 1;
    };
    // Each round pauses for 3 ms, so the wait lasts at least 12 seconds of real time before the
    // test gives up.
    for (int i = 0; i < 4000 && !isThere(); ++i) {
        anna.steps(1), ben.steps(1);
        usleep(3000);
    }
    CHECK(isThere());
}

TEST_CASE("an invitation that is accepted in mid-run leads to the friend, and the run is kept") {
    TemporaryFolder store;
    Friend anna(store.path, "Anna", 1);
    anna.enter();
    Platform->createPlatformLobby();
    StageManager->startStage("stages/loadout/multiplayerloadout");
    anna.seconds(1);
    Night ben;
    // Night has just been made, so the store opens in Ben's game and not in Anna's.
    openStore(store.path, "Ben");
    ben.start();
    ben.seconds(4);
    REQUIRE(StageManager->isInLevel());
    anna.enter();
    anna.facade->API->invite("Ben", anna.facade->API->user().lobby);
    // Ben comes from a level here, so hall and online mode together are enough to show that he has
    // moved.
    auto isThere = [&] {
        ben.enter();
        return Network->multiplayerMode == ONLINE_PLATFORM && StageManager->isInLoadout();
    };
    for (int i = 0; i < 4000 && !isThere(); ++i) {
        anna.steps(1), ben.steps(1);
        usleep(3000);
    }
    CHECK(isThere());
    // Looked up in Ben's own files: the run must have been written before he left it.
    CHECK(ben.settings.files.player.exists("singleplayer/savegame_0.json"));
}
