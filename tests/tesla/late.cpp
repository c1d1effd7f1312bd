// Who comes in the middle of a thunderstorm finds it as it is.
#include "tests/Trip.h"
#include "tests/tesla/Storm.h"

TEST_CASE("a latecomer sees crystal, mark and orbs that a guest has made, and can take the seat") {
    Trip party(1, {.delay = 0.1});
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    for (int step = 0; step < 120; ++step, party.step())
        for (size_t machine : {0, 1}) { // whichever loadout it makes
            party[machine];
            for (auto& kolv : Level->loadout->kolvs) kolv->kolvId = "kolv4";
        }
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(4);
    party[0];
    Data->apply("team1.tesla.persistance", 100);
    auto sitDown = [&](size_t player) {
        for (int page = 0; page < 3; ++page)
            party[player].tap("ui_accept"), party.seconds(0.7); // of the hint
        party[player];
        Crew::station()->useHit(Tarrows->local.first());
        party.seconds(0.5);
        party[player].tap("kolv_battle");
        party.seconds(3);
    };
    auto calm = [&] { // long breaks end orbs
        party[0];
        Data->apply("team1.monsters.wavecooldown", 0.5);
    };
    sitDown(1);
    party[1].press("kolv4_fire");
    for (int i = 0; i < 4; ++i) calm(), party.seconds(0.4);
    party[1].release("kolv4_fire");
    party.seconds(0.5);
    party[1];
    REQUIRE(Storm::orbs().size() == 1);

    size_t late = party.join();
    for (int patience = 20'000; patience > 0 && party.stateOf(late) != LEVEL_STAGE_SYNC; --patience) {
        if (patience % 20 == 0) calm();
        party.step();
    }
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
    party[1];
    Crew::station()->forceTarrowExit();
    Crew::station()->exitStation();
    party.seconds(1);
    sitDown(late);
    party[late].press("ui_right");
    party.seconds(0.5);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(tesla()->started);
        CHECK(tesla()->reticle->position().x > 50);
    }
}
