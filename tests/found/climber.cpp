// The fourth Tarrow holds on to the air in the rooms before a run, so it gets to each panel.
#include "stages/loadout/LoadoutChoice.h"
#include "tests/loadout/Visit.h"

TEST_CASE("the climber stays where a panel is, far from any wall") {
    Visit visit;
    GameWorld->unlockEverything();
    visit.enterHall();
    visit.choices()->gameModeSelected("relichunt");
    visit.hall()->networkChangeTarrow(visit.tarrow(), "tarrow4-skin0");
    visit.seconds(1);
    for (auto panel : {"0", "regular-medium", "repellent"}) {
        CAPTURE(panel);
        Vec2 place = visit.hall()->descendant<LoadoutChoice>(panel)->shownArea().centre();
        visit.tarrow()->teleport(place);
        visit.seconds(1);
        CHECK(visit.tarrow()->position().distanceTo(place) < 15);
    }
}
