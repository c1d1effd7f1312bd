// Saves a played run and continues it in another program.
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "tests/play/robot/Playing.h"
#include "tests/records/Start.h"
#include "tests/saves/Saved.h"
#include <map>

// Game must be the first base: Playing is given the program it steps, which has to exist by then.
struct Sitting : Game, Playing {
    explicit Sitting(const Folder& player)
        : Game(3, withPlayer(player)), Playing(static_cast<Program&>(*this)) {}
    // Releases all keys and lets the run go on.
    void rest(int seconds) {
        for (auto action : {"ui_up", "ui_down", "ui_left", "ui_right"}) release(action);
        for (int step = 0; step < seconds * 60; ++step) Playing::step();
    }
    // A snapshot after a minute without keys. Both programs take one, so that the loaded run can
    // be held against the one that simply went on.
    std::map<std::string, Value> aMinuteLater() {
        rest(60);
        std::map<std::string, Value> store;
        for (auto [key, value] : Data->all()) store[std::string(key)] = value;
        return store;
    }
};

TEST_CASE("a saved run is the same after loading, and can be played on") {
    TemporaryFolder home;
    Folder folder(home.path);
    Robot robot;
    Dict before;
    std::map<std::string, Value> later;
    {
        // Lives only in this block, so that the first program is gone before the second opens the
        // folder; what must outlast it is declared outside.
        Sitting first(folder);
        auto isPeace = [] { // peace for more than a minute, so that no other save is written
            return !Data->flag("team1.monsters.wavepresent") && !Data->flag("team1.monsters.wavebattle") &&
                   Data->real("team1.monsters.wavecooldown") > 65;
        };
        first.until(100, {&robot}); // until the first wave
        while (!isPeace() && !robot.isDone()) first.until(1, {&robot});
        first.rest(3); // until the camera has come to rest
        SaveGame->saveRollingSavegame(true);
        before = savedRun(folder, NEWEST, SaveGame->phrase);
        REQUIRE(before.has("Objects"));
        later = first.aMinuteLater();
    }
    Sitting second(folder);
    while (!StageManager->isInTitle() || StageManager->isSwitchingStage()) second.Playing::step();
    SaveGame->loadRollingSavegame("singleplayer");
    // At most 300 steps, so that a load that hangs can't keep the test running forever.
    for (int patience = 300; patience > 0 && SaveGame->currentLoadingSavegame; --patience)
        second.Playing::step();
    REQUIRE(SaveGame->loadResult == SaveGameService::Result::OK);
    // Saves again before any further step, so that what loading loses or changes shows up as a
    // difference between two saves.
    SaveGame->saveRollingSavegame(true);
    Ids different;
    compare(before, savedRun(folder, NEWEST, SaveGame->phrase), "", different);
    // Saving and loading themselves change these two entries, so they may differ.
    for (auto& line : different)
        if (line.find("team1.saves") == line.npos && line.find("team1.loads") == line.npos) FAIL_CHECK(line);
    // Real numbers may differ by less than 0.1, so 12.50 and 12.55 pass; whatever else the store
    // holds must be equal.
    for (auto& [key, value] : second.aMinuteLater()) {
        bool isClock = value.isReal() && later[key].isNumber();
        CHECK_MESSAGE((isClock ? std::abs(value.real() - later[key].real()) < 0.1 : value == later[key]),
                      key);
    }
    Robot heir;
    second.until(60, {&heir});
    CHECK_FALSE(GameWorld->lost);
}
