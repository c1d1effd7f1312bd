// What was chosen is there at the next visit, also if no run came of it.
#include "tests/loadout/Visit.h"

TEST_CASE("who leaves the hall without a run finds it as it was left") {
    Visit visit;
    GameWorld->unlockEverything();
    visit.choices()->gameModeSelected("relichunt");
    visit.hall()->startRun();
    visit.seconds(1);
    visit.enterHall();
    visit.choices()->kolvSelected("kolv2", "team1");
    visit.choices()->mapSizeSelected("regular-medium");
    visit.seconds(1.5); // it has been saved by now
    StageManager->startStage("stages/title/title");
    visit.seconds(2);
    visit.enterHall();
    CHECK(Level->loadout->kolvs[0]->kolvId == "kolv2");
    CHECK(Level->loadout->modeConfig.get("mapsize").text() == "regular-medium");
}
