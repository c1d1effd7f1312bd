// A colour is its player's own: all see the same one, and the next visit begins with it.
#include "stages/loadout/LoadoutChoice.h"
#include "tests/Session.h"
#include "tests/loadout/Visit.h"

TEST_CASE("a colour stays with who has chosen it, also after a run") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    for (int device : {0, 1}) visit.hall()->addNewDevice(device);
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    // Only the first player chooses. The second one's colour is checked too, so a choice stored
    // for everybody would show: color3 for player1, color1 for player2.
    visit.hall()->descendant<LoadoutChoice>("own-color3")->select(visit.tarrow());
    visit.hall()->startRun();
    visit.seconds(1);
    REQUIRE(StageManager->isInLanding());
    visit.enterHall();
    CHECK(visit.tarrow("player1")->colorId == "color3");
    CHECK(visit.tarrow("player2")->colorId == "color1");
}

TEST_CASE("a guest takes another colour while the host chooses something: all see that colour") {
    Session party(0, {.delay = 0.1}, Files::besideProgram("kolv-tests"));
    party.join();
    party.seconds(3);
    // Looks the stage up at each call, since the current stage is that of whichever machine was
    // indexed last.
    auto hall = [] { return as<MultiplayerLoadoutStage>(StageManager->currentStage); };
    party[1];
    hall()->descendant<LoadoutChoice>("own-color3")->select(Tarrows->local.first());
    // Only two steps lie between the guest's choice and the host's loadout, so with a delay of 0.1
    // the two can cross; a longer wait would lose that.
    party.steps(2);
    party[0];
    hall()->choices->updateClientLoadout(); // as after each choice
    party.seconds(1);
    for (size_t machine : {0, 1}) {
        party[machine];
        CHECK(Tarrows->getTarrow("player2")->colorId == "color3");
    }
}
