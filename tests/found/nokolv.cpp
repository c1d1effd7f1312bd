// A host may send anything.
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "tests/Session.h"

TEST_CASE("a loadout without a Kolv changes nothing for a guest") {
    Session party(0, {}, Files::besideProgram("kolv-tests"));
    party.join();
    party.seconds(3);
    party[0];
    // Takes the list out and leaves an empty one, so that the loadout told next has no Kolv.
    auto kolvs = std::exchange(Level->loadout->kolvs, {});
    as<MultiplayerLoadoutStage>(StageManager->currentStage)->choices->tell(*Network->clients[0]);
    // Put back before time passes, so the host itself goes on with a whole loadout.
    Level->loadout->kolvs = kolvs;
    party.seconds(1);
    party[1];
    REQUIRE(StageManager->isInLoadout());
    CHECK(Level->loadout->kolvs.size() == 1);
}
