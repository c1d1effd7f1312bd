// A run from its start data: what the level contains, and when players get control.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "engine/ui/Button.h"
#include "game/CameraBase.h"
#include "game/Tarrows.h"
#include "tests/Left.h"
#include "tests/level/Night.h"
#include "tool/departure/Departure.h"
#include <set>

// Takes runs from their start through reveal, halt, restart and return to the title. A level is
// built as soon as it has started, but it is revealed and hands over control only some seconds
// later, so tests that need a running game wait first. Changes of stage take time as well; the
// tests wait a fixed while or step with a limit until the new stage is there. After a restart the
// stage has to be fetched again from StageManager.
TEST_CASE("a new level has its Kolv and a Tarrow, which can move once the dust has settled") {
    Night night;
    auto stage = night.start();
    REQUIRE(stage);
    CHECK(stage->isLevelBuilt);
    Kolv* kolv = Level->getKolv("team1");
    REQUIRE(kolv);
    Tarrow* tarrow = Tarrows->first();
    REQUIRE(tarrow);
    CHECK(tarrow->name() == "player1");
    CHECK(tarrow->position().distanceTo(kolv->getTarrowPosition()) < 10);
    CHECK(Level->viewports->getPlayerCam("player1"));
    // The Kolv is already built here but stays hidden until the reveal.
    CHECK_FALSE(stage->isRevealed);
    CHECK_FALSE(kolv->isVisible());
    night.seconds(3);
    CHECK(stage->isRevealed);
    CHECK(kolv->isVisible());
    REQUIRE(stage->tarrowInputStarted);

    Vec2 before = tarrow->position();
    night.press("ui_left");
    night.seconds(0.3);
    night.release("ui_left");
    CHECK(tarrow->position().x < before.x);
}

TEST_CASE("twenty runs leave nothing behind") {
    Night night;
    // Counted after the first run, not before it, so that what is loaded once and then kept
    // doesn't pass for a leftover.
    Held afterFirst;
    for (int run = 0; run < 20; ++run) {
        REQUIRE(night.start());
        // Gives 0 to 4 seconds in turn, so runs are left both before and after the reveal.
        night.seconds(run % 5);
        StageManager->startStage("stages/title/title");
        night.seconds(1.5);
        REQUIRE(StageManager->isInTitle());
        if (run == 0) afterFirst = held();
    }
    CHECK(held() == afterFirst);
    CHECK(Tarrows->getAll().empty());
    CHECK(Level->kolvsByTeamId.empty());
}

TEST_CASE("a game that a lone player has halted stays so when a menu opens and closes over it") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
    // This halt is separate from that of the menu: closing the menu must not lift it, only the
    // unpause below does.
    stage->pause(true);
    CHECK(GameWorld->paused);
    stage->openPauseMenu(Tarrows->first());
    night.steps(3);
    CHECK(stage->pauseMenuOpen);
    night.tap("ui_cancel");
    night.steps(5);
    CHECK_FALSE(stage->pauseMenuOpen);
    CHECK(GameWorld->paused);
    stage->unpause(true);
    CHECK_FALSE(GameWorld->paused);
}

TEST_CASE("a run that is restarted from the pause menu begins anew and isn't halted") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
    stage->openPauseMenu(Tarrows->first());
    night.steps(3);
    REQUIRE(GameWorld->paused);
    auto restart = stage->descendant<Button>("ButtonRestartRun");
    restart->press(), night.seconds(0.5), restart->press(); // the first press only asks
    // Being in a level isn't enough, since the run that is being left is one too. The switch must
    // also be over, within 3000 steps.
    for (int patience = 3000;
         patience > 0 && !(StageManager->isInLevel() && !StageManager->isSwitchingStage()); --patience)
        night.steps(1);
    REQUIRE(StageManager->isInLevel());
    CHECK_FALSE(GameWorld->paused);
    // A second Tarrow would be one left over from the run before.
    CHECK(Tarrows->getAll().size() == 1);
    night.seconds(4);
    CHECK(as<LevelStage>(StageManager->currentStage)->tarrowInputStarted);
}

TEST_CASE("each run digs in a mine of its own") {
    Night night;
    // The -1 is in the set from the start, so the first seed makes its size 2, which is where run
    // begins. A repeated seed leaves the size one short.
    std::set<int64_t> seeds{-1};
    for (size_t run = 2; run < 5; ++run) {
        setOff();
        for (int patience = 200; patience > 0 && !StageManager->isInLanding(); --patience) night.steps(1);
        REQUIRE(StageManager->isInLanding());
        seeds.insert(Level->levelSeed);
        CHECK(seeds.size() == run);
        // Back to the title, so that the next round sets off from the same place.
        StageManager->startStage("stages/title/title");
        night.seconds(1);
    }
}
