// A player who joins in the middle of a battle must see the sword as it is.
#include "tests/kolv/Evening.h"
#include "tests/sword/Duel.h"

// A guest on machine 1 starts a stab, which is then slowed so far that it is still under way when
// a third machine joins. The late machine must show the blade within 5 pixels of the host's. The
// normal speed is then set again and the guest leaves, which must bring the blade back to rest on
// all three machines before the latecomer fights.
TEST_CASE("a latecomer sees the stab of a guest and its end, and can then take the seat") {
    Evening party("kolv2");
    party.fight(1);
    party[1].press("kolv2_fire"), party[1].press("ui_right");
    party.seconds(0.6);
    // Indexing the party makes that machine the current one, so Data and Duel::blade() then mean
    // the host's.
    party[0];
    Data->apply("team1.sword.stabspeed", 0.001); // makes the stab last long enough
    party.seconds(0.3);
    party[1].release("ui_right");

    size_t late = party.come();
    party.seconds(1);
    party[0];
    Vec2 tip = Duel::blade()->blade->position();
    CHECK(tip.x > 50);
    party[late];
    CHECK(Duel::blade()->blade->position().distanceTo(tip) < 5);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(Duel::blade()->started);
        CHECK(Duel::blade()->extending);
    }
    party[0];
    Data->apply("team1.sword.stabspeed", 1);
    party.seconds(0.2);
    party[1].release("kolv2_fire");
    party.getUp(1);
    party.seconds(4);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(!Duel::blade()->started);
        CHECK(nearly(Duel::blade()->blade->position(), Vec2(0, -4)));
    }
    party.fight(late);
    party[late].press("ui_right");
    party.seconds(1);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(Duel::blade()->started);
        CHECK(Duel::blade()->pathProbe->share() > 0.9);
    }
}
