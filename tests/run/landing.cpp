// The way from a loadout to the level, while threads make the mine and the Kolv falls.
#include "game/mine/MapData.h"
#include "game/stage/StageManager.h"
#include "stages/landing/LandingStage.h"
#include "stages/landing/MapMaking.h"
#include "stages/level/LevelStage.h"
#include "tests/run/Run.h"
#include <filesystem>
#include <thread>

namespace {
class Arrival : public LevelStage { // a level that only keeps its start data
    NODE(Arrival, LevelStage)
public:
    // Doesn't call LevelStage's build(), so no level is built and the tests see just what the
    // landing handed over.
    void build(const StageData& data) override { given = data; }
    StageData given;
};
REGISTER(Arrival, c) {}

struct Landing : Run {
    // The replaced stage file names Arrival as its class, so the landing starts this stage where
    // the real level would come.
    Landing() : Run({{"stages/level/LevelStage.yaml", "class: Arrival"}}) {}
    // The data is shared with the stage, so the caller can later look at what the landing has put
    // into it. The seed is set before the stage starts, as the mine depends on it.
    std::shared_ptr<LevelStartData> begin(std::string preset = "") {
        auto data = std::make_shared<LevelStartData>();
        data->loadout = loadoutFor(1);
        data->tileDataPresetId = std::move(preset);
        Level->levelSeed = 5;
        StageManager->startStage("stages/landing/landing", data);
        return data;
    }
    // Waits in real time, as the threads that make the mine don't follow the program's clock.
    template <class Condition> bool wait(double limit, Condition condition) {
        // The limit is in seconds of the program's clock, at 60 frames each. A limit of 60 gives
        // 3600 turns, and as each sleeps for at least 2 ms, the threads get 7.2 real seconds or
        // more.
        for (int frames = int(limit * 60); frames > 0; --frames) {
            steps(1);
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return false;
    }
    // Linux keeps one directory for each thread of the process here.
    static size_t threads() {
        return size_t(std::ranges::distance(std::filesystem::directory_iterator("/proc/self/task")));
    }
};
bool arrived() { return as<Arrival>(StageManager->currentStage); }
} // namespace

TEST_CASE("while the Kolv falls its mine is made, and the level gets it") {
    Landing run;
    auto data = run.begin();
    REQUIRE(run.wait(60, arrived));
    auto level = as<Arrival>(StageManager->currentStage);
    // Compares pointers: the level gets the very object that was given to the landing, not a copy.
    CHECK(level->given.level == data);
    CHECK_FALSE(bool(level->given.value(0)));
    REQUIRE(data->tileData);
    CHECK(data->tileData->getMineableTileCount() >= 300);
    CHECK_FALSE(data->biomes.empty());
    CHECK(data->mapArchetype);
}

TEST_CASE("once the mine is ready a key lands the Kolv at once") {
    Landing run;
    run.begin();
    auto ready = [] {
        // The current stage may not be the landing, in which case the cast gives null.
        auto landing = as<LandingStage>(StageManager->currentStage);
        return landing && landing->allClientsReady();
    };
    REQUIRE(run.wait(30, ready));
    run.tap("ui_accept");
    // Half a second is all that the landing gets after the key.
    run.seconds(0.5);
    CHECK(arrived());
}

TEST_CASE("leaving the landing at any moment ends its threads") {
    Landing run;
    // Lets the program start whatever threads it has of its own, so that they are part of the
    // count to which each round must return.
    run.steps(2);
    size_t before = run.threads();
    for (int moment = 0; moment < 20; ++moment) {
        run.begin();
        // Leaves after 6 to 63 frames, so that the threads are met at different points of their
        // work.
        run.steps(6 + moment * 3);
        StageManager->startStage("stages/title/title");
        run.seconds(1);
        CAPTURE(moment);
        CHECK(run.threads() == before);
    }
}

TEST_CASE("each mode's mine can be made") {
    for (std::string name : {"versus", "assignment-default", "prestige-10k", "prestige-20k"}) {
        CAPTURE(name);
        Run run;
        auto archetype = MapArchetype::load(name);
        REQUIRE(archetype);
        Level->levelSeed = 5;
        MapMaking making(*archetype);
        auto state = making.start();
        // start() may already return a final state, so it is tested before the first update(). The
        // loop ends with Done or GivenUp.
        for (; state == MapMaking::State::Working; state = making.update()) std::this_thread::yield();
        REQUIRE(state == MapMaking::State::Done);
        // The mine may fall short of the planned number of tiles, but by less than a tenth.
        CHECK(making.tileData->getMineableTileCount() > archetype->tileCount * 0.9);
    }
}

TEST_CASE("after eight mines of no use the run is given up") {
    Run run;
    Level->levelSeed = 5;
    MapArchetype tiny;
    // Far too small for a mine of any use, so every attempt fails.
    tiny.width = tiny.depth = 6;
    MapMaking making(tiny);
    auto state = making.start();
    while (state == MapMaking::State::Working) {
        std::this_thread::yield();
        state = making.update();
    }
    CHECK(state == MapMaking::State::GivenUp);
    std::vector<std::string> seeds;
    // The third word of such a message is the seed of the attempt.
    for (auto& line : run.takeErrors())
        if (line.find("Trying again") != line.npos) seeds.push_back(split(line, " ")[2]);
    // Each attempt adds 246 to the seed: 5, 251, and so on up to 5 + 7 * 246 = 1727 for the
    // eighth.
    CHECK(seeds == std::vector<std::string>{"5", "251", "497", "743", "989", "1235", "1481", "1727"});
}
