// A player who joins in the middle of a battle must see the tesla as it is.
#include "tests/kolv/Evening.h"
#include "tests/tesla/Storm.h"

TEST_CASE("a latecomer sees the tesla's marker and orbs, and can then take the seat") {
    Evening party("kolv4");
    party[0];
    Data->apply("team1.tesla.persistance", 100);
    auto calm = [&] { // keeps the waves coming, as orbs end in a long break
        party[0];
        Data->apply("team1.monsters.wavecooldown", 0.5);
    };
    party.fight(1);
    party.seconds(2.5);
    party[1].press("kolv4_fire");
    for (int i = 0; i < 4; ++i) calm(), party.seconds(0.4);
    party[1].release("kolv4_fire");
    party.seconds(0.5);
    party[1];
    REQUIRE(Storm::orbs().size() == 1);

    size_t late = party.come(calm);
    for (int i = 0; i < 8; ++i) calm(), party.seconds(0.4);
    party[0];
    REQUIRE(Storm::orbs().size() == 1);
    double strength = Storm::orbs()[0]->strength;
    for (size_t machine : {size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(tesla()->started);
        CHECK(tesla()->reticle->isActive());
        REQUIRE(Storm::orbs().size() == 1);
        CHECK(Storm::orbs()[0]->strength == doctest::Approx(strength).epsilon(0.1));
    }
    party.getUp(1);
    party.seconds(1);
    party.fight(late);
    party.seconds(2.5);
    party[late].press("ui_right");
    party.seconds(0.5);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(tesla()->started);
        CHECK(tesla()->reticle->position().x > 30);
    }
}
