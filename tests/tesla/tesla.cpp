// The tesla on one machine: its marker, its charge, its strikes and their orbs.
#include "engine/render/Particles.h"
#include "systems/audio/Sound.h"
#include "systems/options/Options.h"
#include "tests/tesla/Storm.h"

// Drives a tesla through its inputs and compares charge, marker, damage and orbs with worked-out
// values. Most tests build a Storm, which waits until the marker is active, and then set the
// upgrades they need, as each Storm starts afresh. A strike puts the marker in place, holds fire
// up to a given charge and lets go. A plain strike does 24 damage, from which the expected health
// values follow.
REGISTER(Bridge, c) {}
REGISTER(Gun, c) {}
REGISTER(Prey, c) {}
REGISTER(Straw, c) {}

TEST_CASE("the tesla strikes only with a full charge, and hardest at the right moment") {
    // The right moment multiplies the plain 24 by 1.25 to 30. It lasts 0.2 from a charge of 1,
    // with a little room on both sides: 0.955 and 1.25 still count, while 0.93 gives no strike and
    // 1.3 only 24.
    struct {
        double charge, damage;
    } cases[] = {{0.93, 0}, {0.955, 30}, {1.25, 30}, {1.3, 24}, {3, 24}};
    for (auto& test : cases) {
        CAPTURE(test.charge);
        Storm storm;
        Base::set(".tesla.chargepersecond", 0.3), Base::set(".tesla.perfecttimingwindow", 0.2);
        Base::set(".tesla.perfecttimingmultiplier", 1.25);
        Monster* monster = putStraw({100, -60}, 100);
        storm.strike({100, -60}, test.charge);
        CHECK(monster->currentHealth == doctest::Approx(100 - test.damage));
        CHECK(Storm::orbs().empty());
    }
}

TEST_CASE("sparks show the right moment to let go of the tesla's charge") {
    Storm storm;
    Base::set(".tesla.chargepersecond", 0.3), Base::set(".tesla.perfecttimingwindow", 0.2);
    storm.hold({}, 1);
    // One charge runs through all cases, so they must stay in rising order; a smaller value after
    // a larger one would be checked at the wrong charge.
    for (auto [charge, shows] : {std::pair(0.97, false), {1.02, true}, {1.18, true}, {1.22, false}}) {
        CAPTURE(charge);
        while (tesla()->shotCharge < charge) storm.steps(1);
        CHECK(tesla()->child<Particles>("PerfectSparks")->isEmitting() == shows);
    }
}

TEST_CASE("the sound that leads up to the right moment keeps time with the tesla's charge") {
    for (double rate : {0.8, 1.4}) {
        CAPTURE(rate);
        Storm storm;
        Base::set(".tesla.chargepersecond", rate);
        auto count = tesla()->descendant<Sound>("PerfectCount");
        for (double start : {0.5, 0.9}) {
            storm.hold({}, 1);
            while (tesla()->shotCharge < start) storm.steps(1);
            // The sound follows the charge, not the clock: a charge of 0.5 belongs to 0.625
            // seconds into the sound at both rates. At a rate of 0.8 that is real time, as 0.5 /
            // 0.8 = 0.625; at 1.4 it has to run faster.
            CHECK(count->position() == doctest::Approx(start * 1.25).epsilon(0.1));
            storm.hold({});
            storm.steps(5);
            // Some charge is left, so the next round doesn't start from zero and the sound has to
            // join in at the matching place.
            CHECK(tesla()->shotCharge > 0.1);
        }
    }
}

TEST_CASE("a quick tap after a strike gives a single weak strike") {
    Storm storm;
    Base::set(".tesla.quickshotstrength", 0.5), Base::set(".tesla.persistance", 8);
    storm.strike({100, -60});
    Monster* monster = putStraw({-100, -60}, 100);
    // A charge of 0.2 is too low for a normal strike, but the full strike before it allows one
    // quick one at half of 24: 100 - 12 = 88. The second tap finds that used up and does nothing.
    storm.strike({-100, -60}, 0.2);
    CHECK(monster->currentHealth == 88);
    CHECK(Storm::orbs().size() == 1); // the orb of the first strike
    storm.strike({-100, -60}, 0.2);
    CHECK(monster->currentHealth == 88);
}

TEST_CASE("the tesla's marker is slower at full charge, and comes to rest at the pointer") {
    Storm storm;
    auto mark = tesla()->reticle;
    auto seconds = [&](Vec2 way) {
        mark->setPosition({0, -65});
        storm.hold(way);
        int count = 0;
        while (mark->position().x < 470 && count < 600) storm.steps(1), ++count;
        return count * STEP;
    };
    CHECK(seconds({1, 0}) == doctest::Approx(1.8).epsilon(0.08));
    storm.hold({});
    storm.seconds(2);

    mark->setPosition({0, -65});
    storm.hold({1, 0}, 1);
    storm.seconds(2);
    double from = mark->position().x;
    storm.seconds(0.5);
    // At full charge the marker keeps 0.4 of its speed of 280, so it covers 56 in half a second.
    CHECK(mark->position().x - from == doctest::Approx(0.4 * 280 * 0.5).epsilon(0.03));

    storm.hold({1, 1});
    storm.seconds(5);
    // Held diagonally for long enough, the marker stops in the corner of its field.
    CHECK(nearly(mark->position(), Vec2(470, 90)));

    Options->useMouseKolvGameplay = true;
    storm.hold({}, 0, {-120, -200});
    storm.seconds(6);
    Vec2 goal = mark->position();
    CHECK(goal.distanceTo({-120, -200}) < 2);
    for (int i = 0; i < 60; ++i) {
        storm.steps(1);
        CHECK(mark->position().distanceTo(goal) < 0.5);
    }
}

TEST_CASE("a stick moves the tesla's marker as fast as the keys do") {
    Crew crew(0, "kolv4");
    Crew::tarrow(0)->deviceId = ANY_DEVICE;
    crew.sitDown(0);
    crew.tap(0, "kolv_battle");
    crew.seconds(3);
    auto mark = tesla()->reticle;
    REQUIRE(mark->isActive());
    input().moveStick({1, 0});
    int count = 0;
    while (mark->position().x < 470 && count < 600) crew.steps(1), ++count;
    CHECK(count * STEP == doctest::Approx(1.8).epsilon(0.08));
    input().moveStick({0, 0});
    crew.steps(2);
    Vec2 place = mark->position();
    crew.seconds(0.5);
    CHECK(mark->position() == place); // the mark stops at once
}

TEST_CASE("with the upgrade Lightning rod a strike hits the nearest monster that can be hit") {
    Storm storm;
    Monster *near = putStraw({110, -60}, 100), *far = putStraw({140, -60}, 100);
    near->setHittable(false);
    storm.strike({100, -60});
    CHECK(far->currentHealth == 100);
    Base::set(".tesla.autoaim", true);
    storm.steps(2);
    storm.strike({100, -60});
    // The near straw is only 10 from the strike but can't be hit, so the aim passes over it to the
    // far one, 40 away, which takes the plain 24.
    CHECK(far->currentHealth == 76);
    CHECK(near->currentHealth == 100);
}

TEST_CASE("an orb wears off, and does so sooner while it does damage or in a long break between waves") {
    auto life = [](int monsters, double cooldown) {
        Storm storm;
        // The strike itself does no damage, so what the straws lose comes from the orb: 12 a
        // second, shared among those inside, which is 4 each for three.
        Base::set(".tesla.persistance", 16), Base::set(".tesla.damage", 0);
        Base::set(".tesla.orbdamage", 12);
        Base::set(".monsters.wavecooldown", cooldown);
        std::vector<Monster*> inside;
        for (int i = 0; i < monsters; ++i) inside.push_back(putStraw({90.0 + i * 10, -60}, 1000));
        storm.strike({100, -60});
        REQUIRE(Storm::orbs().size() == 1);
        if (cooldown == 0) CHECK(Storm::orbs()[0]->radius == doctest::Approx(64).epsilon(0.02));
        storm.seconds(1);
        for (auto monster : inside)
            CHECK(1000 - monster->currentHealth == doctest::Approx(12.0 / monsters).epsilon(0.15));
        double time = 1;
        while (!Storm::orbs().empty() && time < 40) storm.steps(1), time += STEP;
        return time;
    };
    CHECK(life(0, 0) == doctest::Approx(19).epsilon(0.1));
    CHECK(life(3, 0) == doctest::Approx(10).epsilon(0.25));
    CHECK(life(0, 70) < 2.2);
}

TEST_CASE("a strike into an orb feeds it and draws it along") {
    Storm storm;
    Base::set(".tesla.persistance", 16), Base::set(".tesla.nurture", true);
    storm.strike({100, -60});
    double before = Storm::orbs().at(0)->strength;
    storm.strike({130, -60});
    storm.seconds(0.5);
    // The second strike, 30 to the right, must not leave an orb of its own: it strengthens the
    // first and pulls it from 100 past 108.
    REQUIRE(Storm::orbs().size() == 1);
    CHECK(Storm::orbs()[0]->strength > before + 8);
    CHECK(Storm::orbs()[0]->position().x > 108);
}

TEST_CASE("two teslas aim at opposite sides, and end with their Kolv, as their orbs do") {
    Storm storm(2);
    Base::set(".tesla.persistance", 16);
    CHECK(tesla(1)->reticle->isActive());
    for (int each : {0, 1}) CHECK(tesla(size_t(each))->descendant<Node2D>("CapLeftOpen")->isVisible());
    storm.hold({1, 0});
    storm.seconds(0.6);
    CHECK(tesla(0)->reticle->position().x == doctest::Approx(-tesla(1)->reticle->position().x));
    CHECK(tesla(0)->reticle->position().x > 50);
    storm.hold({}, 1);
    storm.seconds(1.5);
    storm.hold({});
    storm.steps(4);
    CHECK(Storm::orbs().size() == 2);
    // The checks below search the whole tree, so they also find orbs and effects that don't hang
    // below the Kolv and would outlive it.
    Base::kolv()->free();
    storm.seconds(3);
    CHECK(Storm::orbs().empty());
    CHECK(!tree().root()->descendant("TeslaReticlePolarFx*"));
    CHECK(!tree().root()->descendant("TeslaPolarFx*"));
}

TEST_CASE("an invalid state from another machine doesn't change the tesla") {
    Storm storm;
    storm.hold({}, 1);
    auto state = tesla()->getDeltaData();
    CHECK(state.size() == 16);
    Vec2 place = tesla()->reticle->position();
    for (size_t size : {0, 15, 17}) tesla()->setDeltaData(Bytes(size, 1));
    tesla()->setDeltaData(Bytes(16, 0xff)); // not a number
    CHECK(tesla()->fireValue == 1);
    CHECK(tesla()->reticle->position() == place);
    // Sixteen zero bytes have the right size and hold valid numbers, so they must be applied; this
    // shows that the states above were turned down for their size or content.
    tesla()->setDeltaData(Bytes(16, 0));
    CHECK(tesla()->fireValue == 0);
}
