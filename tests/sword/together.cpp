// The sword as other machines show it.
#include "systems/network/Synchronizer.h"
#include "tests/sword/Duel.h"

namespace {
// Seats player 2, from the first client, at the sword and starts the fight, so the tests can begin
// with a stab. The line's delay and loss apply only after the base has set up its machines.
// Sitting down goes over that line, so the constructor waits for up to 360 steps until machine 1
// shows its player in the seat. The tests then press keys on machine 1 and use on() to choose the
// machine whose sword, prey or seat they look at.
struct Fight : Crew {
    Fight(int clients, Weather weather) : Crew(clients, "kolv2") {
        road->weather = weather;
        sitDown(1);
        for (int patience = 60; patience > 0 && seated(1) != "player2"; --patience) steps(6);
        tap(1, "kolv_battle");
        seconds(1);
    }
};
} // namespace

TEST_CASE("over a bad line all machines show each stab and javelin, and the host counts the same hits") {
    for (bool thrown : {false, true}) {
        CAPTURE(thrown);
        Fight fight(2, {.delay = 0.1, .jitter = 0.01, .loss = 0.05, .seed = 3});
        std::vector<Prey*> prey;
        int seen[3] = {}, before[3] = {};
        fight.on(0);
        Base::set(".sword.stabcooldown", 0.4), Base::set(".sword.javelin", thrown);
        for (size_t machine : {0, 1, 2}) {
            fight.on(machine);
            // Every machine gets its own prey at the same place, so hits can be counted apart on
            // the host and on the player's machine.
            prey.push_back(put({0, -180}, 12));
            Level->monstersByTeamId["team1"] = prey.back();
        }
        fight.seconds(1);
        constexpr int ROUNDS = 30;
        // A javelin needs about 1.6 seconds to charge, so 1.8 leaves a little to spare; a stab
        // needs only a short press.
        double held = thrown ? 1.8 : 0.4;
        for (int i = 0; i < ROUNDS; ++i) {
            for (bool down : {true, false}) {
                down ? fight[1].press("kolv2_fire") : fight[1].release("kolv2_fire");
                for (int step = 0; step < int((down ? held : 0.8) / STEP); ++step) {
                    fight.steps(1);
                    for (size_t machine : {0, 1, 2}) {
                        fight.on(machine);
                        int now = thrown ? tree().root()->descendant("JavelinBlade*") != nullptr
                                         : Duel::blade()->extending;
                        // Counts beginnings, not steps: if a machine shows 0, 1, 1, 0, 1, that
                        // makes two. It has to look after every step, or a short gap between two
                        // stabs could be missed.
                        seen[machine] += now && !before[machine];
                        before[machine] = now;
                    }
                }
            }
        }
        // The last release and its effects still have to cross the delayed line before the counts
        // are compared.
        fight.seconds(1);
        for (int count : seen) CHECK(count == ROUNDS);
        CHECK(prey[1]->hits == ROUNDS);
        CHECK(prey[0]->hits == ROUNDS);
        CHECK(prey[0]->hurt == doctest::Approx(prey[1]->hurt));
    }
}

TEST_CASE("a stab ends on all machines when its player gets up, and another player can then fight") {
    Fight fight(2, {.delay = 0.1});
    fight[1].press("kolv2_fire");
    fight.seconds(0.5);
    fight.on(2);
    CHECK(Duel::blade()->extending);
    fight.on(1);
    Crew::station()->forceTarrowExit();
    // Player 2 leaves while the key is still down, and the release that follows comes from
    // somebody who no longer sits there.
    Crew::station()->exitStation();
    fight[1].release("kolv2_fire");
    fight.seconds(4);
    for (size_t machine : {0, 1, 2}) {
        fight.on(machine);
        CAPTURE(machine);
        CHECK(!Duel::blade()->started);
        CHECK(!Duel::blade()->extending);
        CHECK(!Duel::blade()->retracting);
        CHECK(nearly(Duel::blade()->blade->position(), Vec2(0, -4)));
        CHECK(fight.seated(machine).empty());
    }
    fight.sitDown(2);
    fight.seconds(0.5);
    fight.tap(2, "kolv_battle");
    fight.seconds(0.5);
    for (size_t machine : {0, 1, 2}) {
        fight.on(machine);
        CHECK(Duel::blade()->started);
    }
}

TEST_CASE("a remote call to use the sword is refused if its player doesn't sit there") {
    Fight fight(2, {});
    for (auto [call, arguments] :
         {std::pair("extend", std::vector<Value>{}), {"throwJavelin", {Vec2(), 0.0}}, {"impact", {}}}) {
        CAPTURE(call);
        fight.on(0);
        // The host's count of refusals and the sword's children are read before the call. Exactly
        // one more refusal and no new child show that the call was turned down before it had any
        // effect.
        auto before = net().refused;
        size_t nodes = Duel::blade()->children().size();
        // Machine 2 sends the call, but the seat belongs to player 2 on machine 1.
        fight.on(2);
        Call(Duel::blade(), call, arguments).toHost();
        fight.steps(4);
        fight.on(0);
        CHECK(net().refused == before + 1);
        CHECK(!Duel::blade()->extending);
        CHECK(Duel::blade()->children().size() == nodes);
        CHECK(!tree().root()->descendant("JavelinBlade*"));
    }
}
