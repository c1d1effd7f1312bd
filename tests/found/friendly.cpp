// Light nights belong to a run among friends.
#include "tests/loadout/Visit.h"

TEST_CASE("after a prestige run among friends both sides of a first versus run have it equally hard") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    for (int device : {0, 1}) visit.hall()->addNewDevice(device);
    visit.seconds(1);
    visit.choices()->gameModeSelected("prestige");
    visit.choices()->prestigeModeVariantSelected("prestige-countdown");
    // Set for the prestige run and not taken back by hand. The versus run chosen later must not
    // inherit it for one of its teams.
    visit.choices()->setFriendlyMode(true);
    visit.hall()->startRun();
    visit.seconds(2);
    REQUIRE(StageManager->isInLanding());
    visit.enterHall();
    visit.choices()->gameModeSelected("versus");
    // Compares the two teams with each other, not with a fixed number.
    CHECK(Level->difficulty("team1") == Level->difficulty("team2"));
}
