// The tesla as other machines show it.
#include "engine/net/Net.h"
#include "tests/tesla/Storm.h"

namespace {
// Puts a crew of a host and its clients in front of the same tesla and compares what each machine
// holds after the same key presses. The constructor seats the player of machine 1 and starts the
// fight, so every test begins with a tesla in use. Calls such as tesla(), net() or Base::set act
// on the machine chosen last, so storm.on() must come before them. One test counts strikes and
// damage over a bad line, one ends a charge by getting up, and one sends strikes that the host
// must refuse.
struct Thunderstorm : Crew {
    Thunderstorm(int clients, Weather weather) : Crew(clients, "kolv4") {
        road->weather = weather;
        on(0);
        set(".monsters.wavecooldown", 0);
        sitDown(1);
        // The seat is granted over the road, which may be slow, so this waits up to 60 times 6
        // steps, 360 in all.
        for (int patience = 60; patience > 0 && seated(1) != "player2"; --patience) steps(6);
        tap(1, "kolv_battle");
        seconds(3);
    }
};
} // namespace

TEST_CASE("over a bad line all machines show each strike, and the host counts the same damage") {
    Thunderstorm storm(2, {.delay = 0.1, .jitter = 0.01, .loss = 0.05, .seed = 3});
    std::vector<Prey*> prey;
    storm.on(0);
    Base::set(".tesla.chargepersecond", 4), Base::set(".tesla.persistance", 6),
        Base::set(".tesla.nurture", true);
    // Each machine has a prey of its own, and the order of the loop makes prey[machine] the one
    // that belongs to it.
    for (size_t machine : {0, 1, 2}) {
        storm.on(machine);
        prey.push_back(put({0, -65}, 12));
        Level->monstersByTeamId["team1"] = prey.back();
    }
    storm.seconds(1);
    constexpr int ROUNDS = 40;
    int seen[3] = {};
    bool before[3] = {};
    for (int i = 0; i < ROUNDS; ++i)
        for (bool down : {true, false}) {
            down ? storm[1].press("kolv4_fire") : storm[1].release("kolv4_fire");
            // 30 steps with the key down and 30 with it up make a round of one second.
            for (int step = 0; step < 30; ++step) {
                storm.steps(1);
                for (size_t machine : {0, 1, 2}) {
                    storm.on(machine);
                    bool now =
                        std::ranges::any_of(Storm::orbs(), [](auto strike) { return !strike->persistent; });
                    // Counts only the step in which a strike appears: one that is shown for ten
                    // steps adds 1, not 10.
                    seen[machine] += now && !before[machine];
                    before[machine] = now;
                }
            }
        }
    storm.seconds(1);
    for (size_t machine : {0, 1, 2}) {
        CAPTURE(machine);
        storm.on(machine);
        // Two strikes may be missing: the first one, which becomes the lasting orb, and one that arrives so
        // late that the next one hides it.
        CHECK(seen[machine] >= ROUNDS - 2);
        CHECK(Storm::orbs().size() == 1);
    }
    storm.on(0);
    Base::set(".monsters.wavecooldown", 1e4); // the longer until the next wave, the sooner the orb ends
    storm.seconds(4);
    // With 40 rounds, the first client's prey must have taken more than 800.
    CHECK(prey[1]->hurt > ROUNDS * 20);
    CHECK(prey[0]->hurt == doctest::Approx(prey[1]->hurt));
}

TEST_CASE("a charge ends on all machines when its player gets up, and another player can then fight") {
    Thunderstorm storm(2, {.delay = 0.1});
    storm[1].press("kolv4_fire");
    storm.seconds(0.5);
    storm.on(2);
    // Machine 2 only watches, so its charge must have come over the road.
    CHECK(tesla()->shotCharge > 0.2);
    storm.on(1);
    Crew::station()->forceTarrowExit();
    Crew::station()->exitStation();
    // The key goes up only after the player has left the seat, so the charge must end without a
    // seated player's release.
    storm[1].release("kolv4_fire");
    storm.seconds(2);
    for (size_t machine : {0, 1, 2}) {
        storm.on(machine);
        CAPTURE(machine);
        CHECK(!tesla()->started);
        CHECK(tesla()->fireValue == 0);
        CHECK(tesla()->shotCharge == 0);
        CHECK(!tesla()->reticle->isActive());
    }
    storm.sitDown(2);
    storm.seconds(0.5);
    storm.tap(2, "kolv_battle");
    storm.seconds(3);
    for (size_t machine : {0, 1, 2}) {
        storm.on(machine);
        CHECK(tesla()->reticle->isActive());
    }
}

TEST_CASE("a strike is refused if its place is invalid or its player doesn't sit at the tesla") {
    Thunderstorm storm(2, {});
    // Each case has just one reason for refusal: machine 2 sends a valid place but has no seat,
    // machine 1 has the seat but sends no number.
    for (auto [machine, x] : {std::pair(2, 10.0), {1, std::nan("")}}) {
        CAPTURE(machine);
        storm.on(0);
        auto before = net().refused;
        storm.on(size_t(machine));
        Call(tesla(), "shootSingle", {0, Vec2(x, 0), 7, 0}).toHost();
        storm.steps(4);
        storm.on(0);
        CHECK(net().refused == before + 1);
        CHECK(!tree().root()->descendant("TeslaImpact*"));
    }
}
