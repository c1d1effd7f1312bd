// A run that ends while somebody looks through the periscope: no HUD comes back over its end.
#include "content/hud/Hud.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/spycam/SpyCam.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "tests/modes/Arena.h"

TEST_CASE("a spy's HUD stays away once the run has ended") {
    Arena arena({.mode = "versus",
                 .config = {{Const::MODE_CONFIG_VERSUS_WINCONDITION, Value(std::string("deathmatch"))}},
                 .teams = 2,
                 .seats = 1});
    Data->apply("team1.versus.spycam", true);
    auto seat = Level->getKolv("team1")->child<SpyCam>("SpyCam");
    Tarrow* spy = Tarrows->first();
    spy->teleport(seat->globalPosition());
    arena.seconds(1);
    // If the seat doesn't take the hit, the test ends here, since the last check would say nothing
    // about a spy.
    REQUIRE(seat->useHit(spy));
    arena.seconds(2.5);
    // The other team's Kolv falls, not the spy's own, and nothing before this has made the spy
    // leave its seat.
    arena.apply("team2.kolv.health", 0);
    arena.seconds(3);
    // Read from the spy's own view three seconds after the fall, so a HUD that comes back late
    // counts as well.
    CHECK(!Level->viewports->getViewportContainer(spy)->getPlayerUICanvas()->getHud()->isIn);
}
