// The artillery of the third Kolv: where its grenades fly, what they hit, and how it fires.
#include "content/gadgets/shockwave/Shockwave.h"
#include "content/weapons/artillery/effects/SmoketrailDebris.h"
#include "engine/physics/Physics.h"
#include "systems/audio/Sound.h"
#include "systems/options/Options.h"
#include "tests/artillery/Range.h"
#include "tests/kolv/Straw.h"

REGISTER(Bridge, c) {}
REGISTER(Gun, c) {}
REGISTER(Prey, c) {}
REGISTER(Straw, c) {}

TEST_CASE("a grenade lands where its arc ends, at any angle and charge") {
    Range range;
    range.raise();
    auto marker = range.turret->child<Node2D>("ShotPredictionPath/MortarTargetGroup");
    for (double angle : {-1.3, -0.6, 0.25, 0.9, 1.35})
        for (double charge : {0.0, 0.5, 1.0}) {
            CAPTURE(angle);
            CAPTURE(charge);
            range.aim(angle);
            // Setting the cooldown and the charge directly saves the reloading and the holding, so
            // one turret can serve all 15 cases.
            range.turret->mortarCooldown = 0;
            range.turret->mortarChargeProgression = charge;
            // The marker follows the new angle and charge only when a step runs, so its position
            // must not be read before this.
            range.steps(1);
            REQUIRE(marker->isVisible());
            Vec2 promised = marker->globalPosition();
            CHECK(std::fabs(promised.y) < 1);
            range.turret->fireGrenade();
            // shots() keeps the order of the root's children, so back() is the grenade that was
            // added last.
            Grenade* grenade = shots<Grenade>().back();
            // Gives up after 600 steps, which are 10 seconds, so that a grenade that never
            // explodes fails the check below instead of hanging the test.
            for (int patience = 600; !grenade->exploded && patience > 0; --patience) range.steps(1);
            CHECK(grenade->exploded);
            CHECK(grenade->globalPosition().distanceTo(promised) < 24);
        }
}

TEST_CASE("a grenade flies faster the longer its trigger is held, up to about a second") {
    // Between 9 and 69 steps the speed grows by 100 for each 30 steps of holding. The case with
    // 120 steps shows that it then stays at 350.
    struct {
        int steps;
        double speed;
    } cases[] = {{9, 150}, {39, 250}, {69, 350}, {120, 350}};
    for (auto& test : cases) {
        CAPTURE(test.steps);
        // Each case gets a new turret, so that no charge, reload or flying grenade is left over
        // from the case before.
        Range range;
        range.raise();
        range.hold(test.steps);
        CHECK(shots<Grenade>().empty()); // a grenade leaves only when the trigger is released
        range.steps(2);
        REQUIRE(shots<Grenade>().size() == 1);
        CHECK(shots<Grenade>()[0]->velocity.length() == doctest::Approx(test.speed).epsilon(0.03));
        range.hold(60); // while the weapon reloads, holding the trigger must not charge it
        range.steps(5);
        CHECK(shots<Grenade>().size() == 1);
    }
}

TEST_CASE("a grenade hurts the monster that it hits most, those beside it less, and distant ones never") {
    Range range;
    Base::set(".artillery.grenadedamage", 40), Base::set(".artillery.directhitdamage", 3);
    range.raise();
    range.aim(0.9);
    range.steps(1);
    Vec2 place = range.turret->child<Node2D>("ShotPredictionPath/MortarTargetGroup")->globalPosition();
    // The two bystanders have a radius of only 5, so that their distances of 34 and 90 from the
    // landing place decide whether the blast reaches them.
    auto touched = put(place + Vec2(0, -10)), near = put(place + Vec2(34, -10), 5),
         far = put(place + Vec2(90, -10), 5);
    // Three steps add hardly any charge, so the grenade lands close to the place that the marker
    // showed before.
    range.hold(3);
    range.seconds(6);
    // The monster that is hit takes 40 * 3 = 120 and the one beside it the plain 40. The stun
    // shows the same factor, 6 against 2.
    CHECK(touched->hurt == 120);
    CHECK(touched->stunned == doctest::Approx(6));
    CHECK(near->hurt == 40);
    CHECK(near->stunned == doctest::Approx(2));
    CHECK(far->hurt == 0);
    CHECK(shots<Grenade>().empty());
}

TEST_CASE("a volley fires its grenades one after the other, the first the loudest") {
    Range range;
    Base::set(".artillery.grenades", 3), Base::set(".artillery.timebetweengrenades", 0.1);
    range.raise();
    range.hold(3), range.steps(1);
    std::vector<int> fired;
    for (int step = 1; step <= 30; ++step) {
        range.input(1, 1); // both triggers do nothing until the volley's last grenade is out
        range.steps(1);
        // Compares the grenades in the world with those noted so far, so it counts correctly only
        // while none of them has exploded and gone.
        if (shots<Grenade>().size() > fired.size()) fired.push_back(step);
    }
    REQUIRE(fired.size() == 3);
    // 0.1 seconds between grenades are 6 steps at 60 steps a second.
    CHECK(fired[1] - fired[0] == 6);
    CHECK(fired[2] - fired[1] == 6);
    auto grenades = shots<Grenade>();
    CHECK(grenades[0]->fullEffect);
    CHECK(!grenades[1]->fullEffect);
    CHECK(range.turret->mortarCooldown > 0.75 * Data->real("team1.artillery.grenadereloadspeed"));
}

TEST_CASE("two machine guns fire in turn, and each bullet does its damage") {
    Range range;
    Base::set(".artillery.machinegunbarrels", 2), Base::set(".artillery.machinegunreloadspeed", 0.1);
    Base::set(".artillery.machinegundamage", 5);
    range.raise();
    std::vector<int> fired;
    size_t before = 0;
    for (int step = 0; step < 13; ++step) {
        range.input(0, 1);
        range.steps(1);
        // Notes the step once for each new bullet, so two bullets in the same step would show up
        // as a repeated number.
        for (size_t now = shots<Bullet>().size(); before < now; ++before) fired.push_back(step);
    }
    // Each barrel reloads in 0.1 seconds, or 6 steps. One fires at steps 0, 6 and 12, the other at
    // 2 and 8.
    CHECK(fired == std::vector{0, 2, 6, 8, 12});
    range.input(0, 0);
    // The monster is put in the way only after the last shot, while the bullets are still below
    // it. All five then hit it: 5 * 5 = 25 damage.
    auto prey = put({0, -300}, 60);
    range.seconds(1);
    CHECK(prey->hits == 5);
    CHECK(prey->hurt == 25);
    CHECK(prey->stunned == doctest::Approx(0.8));
    range.seconds(1);
    CHECK(shots<Bullet>().empty());
}

TEST_CASE("a homing rocket's blast hurts all that are in it, a moment later") {
    Range range;
    Base::set(".artillery.machinegunhoming", true), Base::set(".artillery.machinegundamage", 4);
    range.raise();
    auto prey = put({0, -300}, 40), beside = put({0, -330}, 60);
    // The trigger is held for a single step, so one shot has to account for the damage to both
    // monsters.
    range.input(0, 1), range.steps(1), range.input(0, 0);
    range.seconds(1.5);
    CHECK(prey->hurt == 4);
    CHECK(prey->stunned == 2);
    CHECK(beside->hurt == 4);
}

TEST_CASE("the turret gains and loses speed step by step, and stops at its limit") {
    Range range;
    Data->apply("team1.artillery.maxrotation", 25);
    range.raise();
    range.input(0, 0, {1, 0}), range.steps(1);
    CHECK(range.turret->currentSpeed == doctest::Approx(0.2));
    range.input(0, 0, {1, 0}), range.steps(1);
    CHECK(range.turret->currentSpeed == doctest::Approx(0.3));
    range.input(0), range.steps(1);
    // Without input the turret doesn't stop at once: in one step the speed falls to six tenths,
    // 0.3 * 0.6 = 0.18.
    CHECK(range.turret->currentSpeed == doctest::Approx(0.18));
    for (int step = 0; step < 120; ++step) range.input(0, 0, {-1, 0}), range.steps(1);
    // The setting is multiplied by PI as well as turned into radians: 25 stands for about 78.5
    // degrees, or 1.37 radians, to either side. 120 steps are more than enough to get there.
    CHECK(range.turret->joint->rotation() == doctest::Approx(-PI * 25 * DEGREE));
}

TEST_CASE("a turning turret is heard, and points the same way when it is used again") {
    for (bool stick : {false, true}) {
        CAPTURE(stick);
        Range range;
        Options->singleplayerUseGamepad = stick;
        range.raise();
        auto grinding = range.turret->child<Sound>("AimCog");
        for (int step = 0; step < 30; ++step) range.input(0, 0, {1, 0}), range.steps(1);
        CHECK(grinding->shouldPlay);
        // The angle is read while the turret still turns, and it runs on a little afterwards. The
        // tolerance at the end allows for that.
        double aim = range.turret->joint->rotation();
        range.input(0), range.seconds(0.5);
        CHECK(!grinding->shouldPlay);
        range.turret->stop();
        range.seconds(1);
        range.raise();
        CHECK(range.turret->joint->rotation() == doctest::Approx(aim).epsilon(0.1));
    }
}

TEST_CASE("a player who leaves the turret with the trigger held still fires a grenade, and the guns stop") {
    Range range;
    range.raise();
    range.aim(0.5);
    for (int step = 0; step < 30; ++step) range.input(1, 1, {1, 0}), range.steps(1);
    // The release and stop() follow each other without a step between them, so the charged grenade
    // has to leave although the weapon is already being put away.
    range.turret->inputs({}, 0, 0, {});
    range.turret->stop();
    range.seconds(1);
    CHECK(shots<Grenade>().size() == 1);
    CHECK(range.turret->joint->rotation() == 0);
    size_t bullets = shots<Bullet>().size();
    range.seconds(0.5);
    // Bullets that are still flying may vanish in the meantime, so the number may fall, but it
    // must not grow.
    CHECK(shots<Bullet>().size() <= bullets);
    range.raise(); // the gun turns back to where it pointed before
    // The turret started at 0.5 and turned further the same way. The joint was back at 0 after
    // stop(), so the old angle must have been remembered elsewhere.
    CHECK(range.turret->joint->rotation() > 0.5);
}

TEST_CASE("a destroyed Kolv fires nothing") {
    Range range;
    range.raise();
    for (int step = 0; step < 30; ++step) range.input(1), range.steps(1);
    // The Kolv is lost while a grenade is charged. Letting go and stopping would otherwise fire
    // it, as the test before this one shows.
    Base::kolv()->onGameLost();
    range.input(0), range.turret->stop();
    range.seconds(1);
    CHECK(shots<Grenade>().empty());
}

TEST_CASE("a stun shot's ring hurts no monster, and a ring with damage hits each monster once") {
    Range range;
    Base::set(".artillery.shotstun", true);
    range.raise();
    auto near = put({80, -96}, 8), far = put({300, -96}, 8);
    range.turret->fireGrenade();
    REQUIRE(shots<Shockwave>().size() == 1);
    range.seconds(0.5);
    CHECK(shots<Shockwave>().empty());
    CHECK(near->hits == 0);

    auto wave = makeScene<Shockwave>("content/gadgets/shockwave/Shockwave");
    wave->setup(0, 400, true, 10, 0, 0, 200);
    // This ring was not fired by the turret, so its signal is connected to it by hand.
    wave->hitMonster.connect(range.turret, &PrimaryWeapon::hitMonster);
    wave->setPosition({0, -96});
    tree().root()->add(wave);
    range.seconds(1);
    // The ring takes many steps to spread, so a damage of exactly 10 means that the monster was
    // counted only once.
    CHECK(near->hurt == 10);
    CHECK(far->hits == 0);
}

TEST_CASE("a homing rocket turns to a monster beside its way, and a bullet flies straight on") {
    for (bool homing : {false, true})
        for (float aside : {-90.f, 60.f}) {
            CAPTURE(homing);
            CAPTURE(aside);
            Range range;
            Base::set(".artillery.machinegunhoming", homing);
            range.raise();
            Monster* flyer = putStraw({aside, -400}, 100, 12);
            for (int step = 0; step < 120; ++step) range.input(0, 1), range.steps(1);
            // One comparison covers both cases: the homing rockets must have cost the monster some
            // health, and the plain bullets none.
            CHECK((flyer->currentHealth < 100) == homing);
        }
}

TEST_CASE("the mortar's blast stuns monsters at the hull, also with the smallest grenade") {
    Range range;
    Base::set(".artillery.shotstun", true);
    range.raise();
    Monster* walker = putStraw({-95, -16}, 36, 13);
    range.turret->fireGrenade();
    range.seconds(0.3);
    // A low level means a strong stun here, so this checks that the monster is stunned and not
    // that it is spared.
    CHECK(walker->stunLevel() < 0.2);
}

TEST_CASE("an aiming line that is bought during a fight appears at once, and goes when the fight ends") {
    Range range;
    range.raise();
    auto sight = range.turret->descendant<Node2D>("GunAimLine");
    range.steps(1);
    CHECK(!sight->isVisible());
    Base::set(".artillery.gunaimline", true);
    // One step has to be enough, so the turret must look at this setting while it runs and not
    // only when it is raised.
    range.steps(1);
    CHECK(sight->isVisible());
    range.turret->stop();
    range.seconds(1);
    CHECK(!sight->isVisible());
}

TEST_CASE("the grenade's arc also ends without gravity, and shows no target") {
    Range range;
    Base::set(".artillery.grenadegravity", 0);
    // An arc without gravity never comes back down, so its calculation needs another end. That
    // raise() returns at all is part of the test.
    range.raise();
    CHECK(!range.turret->child<Node2D>("ShotPredictionPath/MortarTargetGroup")->isVisible());
}

TEST_CASE("the earth that a grenade tears loose is gone after a while, also where things fall up") {
    for (double gravity : {98, -98}) {
        CAPTURE(gravity);
        Range range;
        // With the sign turned round, the debris rises instead of coming down to the ground, and
        // must disappear all the same.
        physics().gravityStrength = gravity;
        range.raise();
        size_t most = 0;
        for (int shot = 0; shot < 10; ++shot) {
            range.aim(1.2);
            range.hold(20);
            range.seconds(1.5);
            // Remembers the largest number seen after a shot, for without it the last check would
            // also pass if no debris had ever appeared.
            most = std::max(most, shots<SmoketrailDebris>().size());
        }
        CHECK(most > 0);
        range.seconds(15);
        CHECK(shots<SmoketrailDebris>().empty());
    }
}

TEST_CASE("the mortar reloads as quickly as its upgrades say") {
    Range range;
    for (std::string id : {"artilleryreload", "artilleryvolley"})
        for (auto change : (*Data->upgrades.find(id))->propertychanges) {
            // The upgrades name their keys without a team. The loop takes each change by value, so
            // the prefix doesn't end up in the shared upgrade data.
            change.key = "team1." + change.key;
            Data->applyPropertyChange(change);
        }
    // This repeats a limit from the weapon's own code, so the two have to be changed together.
    constexpr double SHORTEST_RELOAD_SECONDS = 0.5; // Artillery.cpp
    CHECK(Base::get(".artillery.grenadereloadspeed") >= SHORTEST_RELOAD_SECONDS - 1e-6);
}
