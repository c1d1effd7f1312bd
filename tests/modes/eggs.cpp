// Eggs that are at home when the relic arrives.
#include "content/drop/egg/Egg.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "tests/modes/Arena.h"

TEST_CASE("the pet of an egg that came home just before the relic is unlocked by the win") {
    for (double depth : {-30.0, 700.0}) { // of the player
        CAPTURE(depth);
        Arena arena({"relichunt",
                     {{"world-modifiers", List{"worldmodifiernomonsters"}}, {"mapsize", "regular-small"}}});
        arena[0];
        auto egg =
            as<Egg>(Level->drops->networkSpawn({.type = "egg", .position = {0, -60}, .team = "team1"}));
        REQUIRE(egg);
        // The pet is fixed in advance so that the last check can name it, and the phase is set by
        // hand instead of carrying the egg home.
        egg->forcePetId = "pet2";
        egg->phase = Egg::Phase::Warm; // it stands at home
        // The position is set again before each step, so the Tarrow can't fall or drift away from
        // the chosen depth. The host is selected once more at the end for the lines that follow a
        // call.
        auto pass = [&](double seconds) {
            for (double time = 0; time < seconds; time += STEP) {
                arena[0];
                Tarrows->first()->setPosition({0, depth});
                arena.steps(1);
            }
            arena[0];
        };
        pass(1);
        Data->apply("team1.inventory.totalrelic", 1);
        Data->apply("team1.inventory.relic", 1);
        pass(10);
        CHECK(GameWorld->won);
        CHECK(egg->phase == Egg::Phase::Broken);
        CHECK(holds(GameWorld->unlockedPets, "pet2"));
    }
}
