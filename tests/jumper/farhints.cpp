// Hints for the third Tarrow, the jumper, in the second team: they must appear at the same distance from
// that team's own Kolv.
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/Tutorial.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/level/Night.h"

TEST_CASE("a jumper's hints about going far don't appear at home") {
    Night night;
    night.spoil = [](LevelStartData& data) {
        playAs(data, "tarrow3", 0);
        data.loadout->tarrows[0]->teamId = "team2";
    };
    night.start(2, 2);
    night.seconds(4);
    Tarrow* jumper = Tarrows->first();
    REQUIRE(jumper->globalPosition().x > 400);
    for (std::string name : {"Jump", "Rope"}) {
        auto hint = makeScene<Tutorial>("content/tarrow/tarrow3/tutorial/Tarrow3" + name + "Tutorial");
        hint->tutorialParent = jumper;
        CHECK(!hint->processTrigger(STEP));
        hint->free();
    }
}
