// Friends of a store find and invite each other.
#include "systems/network/Lobby.h"
#include "systems/platform/Platform.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"
#include "tests/Session.h"
#include "tests/io/temporary.h"
#include "tests/level/Night.h"
#include <unistd.h>

namespace {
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
        Platform->lobby_found.connect(
            facade, [this](const Dict& lobby) { found.push_back(lobby.get("name").text()); });
        Platform->crossplay_lobby_joined.connect(facade, [this](const std::string& to) { connection = to; });
    }
    std::vector<std::string> search() {
        enter();
        found.clear();
        Platform->find_lobbies();
        return found;
    }
    StoreFacade* facade = nullptr;
    std::vector<std::string> found;
    std::string connection;
};
using Names = std::vector<std::string>;
} // namespace

TEST_CASE("friends of the store: who is listed, and what joining answers") {
    TemporaryFolder store;
    Friend anna(store.path, "Anna", 1), ben(store.path, "Ben", 2);
    CHECK(ben.search().empty()); // she is in no lobby
    anna.enter();
    Platform->create_crossplay_lobby("the way");
    CHECK(anna.search().empty()); // the own one
    CHECK(ben.search() == Names{"Anna"});
    auto lobby = std::to_string(anna.facade->API->user().lobby);
    anna.enter();
    Platform->join_lobby(lobby);
    CHECK(anna.connection.empty());
    ben.enter();
    Platform->join_lobby(lobby);
    CHECK(ben.connection == "the way");
    CHECK(ben.search() == Names{"Anna"}); // once, however many are in it

    anna.enter();
    Platform->leave_lobby();
    CHECK(ben.search().empty());
    ben.enter();
    Platform->join_lobby(lobby);
    CHECK(ben.takeErrors().size() == 1);
    CHECK(StoreFacade::get_lobby_join_response_message(15).ends_with("short period of time."));
    CHECK(StoreFacade::get_lobby_join_response_message(12) == "Unknown response code.");

    ben.enter();
    CHECK(Platform->unlockAchievement("MINE_ALL"));
    CHECK(Platform->storeStats());
    Friend again(store.path, "Ben", 3), other(store.path, "Cleo", 4);
    CHECK_FALSE(bool(Platform->getAchievement("MINE_ALL").get("achieved")));
    again.enter();
    CHECK(bool(Platform->getAchievement("MINE_ALL").get("achieved")));
}

TEST_CASE("an invitation that is accepted leads out of one's own hall into the friend's") {
    TemporaryFolder store;
    Friend anna(store.path, "Anna", 1), ben(store.path, "Ben", 2);
    for (Friend* each : {&anna, &ben}) {
        each->enter();
        if (each == &anna) Platform->create_platform_lobby();
        StageManager->startStage("stages/loadout/multiplayerloadout");
        each->seconds(1);
    }
    anna.enter();
    REQUIRE(Network->multiplayer_mode == ONLINE_PLATFORM);
    anna.facade->API->invite("Ben", anna.facade->API->user().lobby);
    auto isThere = [&] {
        ben.enter();
        return Network->multiplayer_mode == ONLINE_PLATFORM && StageManager->isInLoadout() &&
               Network->clients.size() == 1;
    };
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
    Platform->create_platform_lobby();
    StageManager->startStage("stages/loadout/multiplayerloadout");
    anna.seconds(1);
    Night ben;
    openStore(store.path, "Ben");
    ben.start();
    ben.seconds(4);
    REQUIRE(StageManager->isInLevel());
    anna.enter();
    anna.facade->API->invite("Ben", anna.facade->API->user().lobby);
    auto isThere = [&] {
        ben.enter();
        return Network->multiplayer_mode == ONLINE_PLATFORM && StageManager->isInLoadout();
    };
    for (int i = 0; i < 4000 && !isThere(); ++i) {
        anna.steps(1), ben.steps(1);
        usleep(3000);
    }
    CHECK(isThere());
    CHECK(ben.settings.files.player.exists("singleplayer/savegame_0.json"));
}
