// Who comes in the middle of a battle finds the sword as it is.
#include "tests/Trip.h"
#include "tests/sword/Duel.h"

TEST_CASE("a latecomer sees the blade that a guest holds out, sees it come home, and can take the seat") {
    Trip party(1, {.delay = 0.1});
    REQUIRE(party.reach(LOADOUT_STAGE_SYNC));
    party[0].tap("ui_accept");
    for (int step = 0; step < 120; ++step, party.step())
        for (size_t machine : {0, 1}) { // whichever loadout it makes
            party[machine];
            for (auto& kolv : Level->loadout->kolvs) kolv->kolvId = "kolv2";
        }
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    party.seconds(4);
    party[0];
    Data->apply("team1.sword.stabspeed", 0.001); // it takes its time
    auto sitDown = [&](size_t player) {
        for (int page = 0; page < 3; ++page)
            party[player].tap("ui_accept"), party.seconds(0.7); // of the hint
        party[player];
        Crew::station()->useHit(Tarrows->local.first());
        party.seconds(0.5);
        party[player].tap("kolv_battle");
        party.seconds(0.5);
    };
    sitDown(1);
    party[1].press("kolv2_fire");
    party.seconds(1);

    size_t late = party.join();
    for (int patience = 20'000; patience > 0 && party.stateOf(late) != LEVEL_STAGE_SYNC; --patience)
        party.step();
    party.seconds(1);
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
    party[1];
    Crew::station()->forceTarrowExit();
    Crew::station()->exitStation();
    party.seconds(4);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(!Duel::blade()->started);
        CHECK(nearly(Duel::blade()->blade->position(), Vec2(0, -4)));
    }
    sitDown(late);
    party[late].press("ui_right");
    party.seconds(1);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        party[machine];
        CHECK(Duel::blade()->started);
        CHECK(Duel::blade()->pathProbe->share() > 0.9);
    }
}
