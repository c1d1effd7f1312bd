// A run from its start record: who and what stands in the level, and when the players may act.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "stages/level/Viewports.h"
#include "systems/camera/CameraBase.h"
#include "tests/level/Night.h"

TEST_CASE("a level stands with its world, its Kolv and a Tarrow that waits for the dust to settle") {
    Night night;
    auto stage = night.start();
    REQUIRE(stage);
    CHECK(stage->is_level_built);
    Kolv* kolv = Level->getKolv("team1");
    REQUIRE(kolv);
    Tarrow* tarrow = Tarrows->first();
    REQUIRE(tarrow);
    CHECK(tarrow->name() == "player1");
    CHECK(tarrow->position().distanceTo(kolv->getTarrowPosition()) < 10);
    CHECK(Level->viewports->getPlayerCam("player1"));
    CHECK_FALSE(stage->is_revealed);
    CHECK_FALSE(kolv->isVisible());
    night.seconds(3);
    CHECK(stage->is_revealed);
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
    auto nodes = [&] {
        int count = 0;
        auto walk = [&](auto& walk, const Node& node) -> void {
            ++count;
            for (auto& child : node.children()) walk(walk, *child);
        };
        walk(walk, *night.root());
        return count;
    };
    int afterFirst = 0;
    for (int run = 0; run < 20; ++run) {
        REQUIRE(night.start());
        night.seconds(run % 5);
        StageManager->startStage("stages/title/title");
        night.seconds(1.5);
        REQUIRE(StageManager->isInTitle());
        if (run == 0) afterFirst = nodes();
    }
    CHECK(nodes() == afterFirst);
    CHECK(Tarrows->getAll().empty());
    CHECK(Level->kolvsByTeamId.empty());
}

TEST_CASE("a Kolv without a way into the mine stays away") {
    Night night;
    auto stage = night.start(2);
    REQUIRE(stage);
    CHECK(night.takeErrors().size() == 2);
    CHECK(Level->kolvsByTeamId.size() == 1);
    CHECK(Level->worldsByTeamId.size() == 1);
}

TEST_CASE("alone a player halts the game; a menu over that does not end it") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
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
