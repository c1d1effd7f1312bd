// A player who leaves the game in the very frame in which the periscope's view would come home.
#include "content/kolv/Kolv.h"
#include "content/kolv/spycam/SpyCam.h"
#include "content/tarrow/Tarrow.h"
#include "tests/modes/Arena.h"

TEST_CASE("whenever a spy vanishes on the way home, the game goes on") {
    // Tries the frames around the critical one, 57 to 63 steps after the cancel, each in an arena
    // of its own, as the spy is gone after one try.
    for (int frames = 57; frames < 64; ++frames) {
        Arena arena({.mode = "versus",
                     .config = {{Const::MODE_CONFIG_VERSUS_WINCONDITION, Value(std::string("deathmatch"))}},
                     .teams = 2,
                     .seats = 1});
        Data->apply("team1.versus.spycam", true);
        auto seat = Level->getKolv("team1")->child<SpyCam>("SpyCam");
        Tarrow* spy = Tarrows->first();
        spy->teleport(seat->globalPosition());
        arena.seconds(1);
        REQUIRE(seat->useHit(spy));
        arena.seconds(2);
        arena[0].tap("ui_cancel");
        arena.steps(frames);
        // Out of the register first, then freed, so that Tarrows isn't left with a Tarrow that no
        // longer exists.
        Tarrows->unregisterTarrow(spy);
        spy->free();
        arena.seconds(1);
        // The seat must have let go of the freed Tarrow by itself.
        CHECK(!seat->getTarrowInStation());
    }
}
