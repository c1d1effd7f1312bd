// A played run is saved, and another program goes on with it.
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "tests/play/robot/Playing.h"
#include "tests/records/Start.h"
#include "tests/saves/Saved.h"

struct Sitting : Game, Playing {
    explicit Sitting(const Folder& player)
        : Game(3, withPlayer(player)), Playing(static_cast<Program&>(*this)) {}
};

TEST_CASE("a played run comes back as it was, and goes on") {
    TemporaryFolder home;
    Folder folder(home.path);
    Robot robot(Robot::Plan::Hide);
    Dict before;
    {
        Sitting first(folder);
        first.until(75, {&robot}); // before the first wave
        while (Data->flag("team1.monsters.wavepresent") && !robot.isDone()) first.until(1, {&robot});
        first.until(5, {&robot});
        SaveGame->saveRollingSavegame(true);
        before = savedRun(folder, NEWEST, SaveGame->phrase);
        REQUIRE(before.has("Objects"));
    }
    Sitting second(folder);
    while (!StageManager->isInTitle() || StageManager->isSwitchingStage()) second.Playing::step();
    SaveGame->loadRollingSavegame("singleplayer");
    for (int patience = 300; patience > 0 && SaveGame->currentLoadingSavegame; --patience) second.Playing::step();
    REQUIRE(SaveGame->loadResult == SaveGameService::Result::OK);
    SaveGame->saveRollingSavegame(true);
    Ids different;
    compare(before, savedRun(folder, NEWEST, SaveGame->phrase), "", different);
    for (auto& line : different)
        if (line.find("team1.saves") == line.npos && line.find("team1.loads") == line.npos) FAIL_CHECK(line);
    Robot heir(Robot::Plan::Hide);
    second.until(60, {&heir});
    CHECK_FALSE(GameWorld->lost);
}
