// The laser of the first Kolv: what its beam hits, who steers it, and what other machines see.
#include "content/weapons/laser/Laser.h"
#include "content/shared/PathProbe.h"
#include "content/weapons/laser/LaserWeapon.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "systems/options/Options.h"
#include "tests/kolv/Crew.h"
#include "tests/kolv/Prey.h"

REGISTER(Bridge, c) {}
REGISTER(Gun, c) {}
REGISTER(Prey, c) {}

namespace {
// A Kolv with one or more lasers. The number of weapons is set before the first one is fetched,
// because at() throws for an index that doesn't exist yet.
struct Range : Base {
    LaserWeapon* weapon;
    explicit Range(int weapons = 1) {
        set(".kolv.mainweapons", weapons);
        weapon = laser(0);
    }
    static LaserWeapon* laser(size_t index) { return as<LaserWeapon>(kolv()->getWeapons().at(index)); }
    // Starts all lasers and waits until they have unfolded. A laser ignores its inputs before
    // that, so tests that fire have to call this first.
    void unfold() {
        for (auto each : kolv()->getWeapons()) each->start();
        seconds(0.7);
        REQUIRE(weapon->inputReady);
    }
    double beam() const { return weapon->laser->endpoint().length(); }
};
constexpr Vec2 ABOVE{0, -300}; // above the cannon, which stands at -95
} // namespace

TEST_CASE("the laser does the same damage per second at any frame rate") {
    for (int rate : {30, 60, 144}) {
        CAPTURE(rate);
        Range range;
        // 8 * 1.5 = 12 damage per second, which is what the prey must have lost after one second.
        Base::set(".laser.dps", 8), Base::set(".laser.dpsmod", 1.5);
        range.unfold();
        auto prey = put(ABOVE);
        range.steps(2);
        range.weapon->inputs({}, 1, 0, {});
        // As many frames as the rate says, each 1 / rate long, add up to one second at every rate.
        // The check leaves about 0.4 either way, since the damage comes in portions whose size
        // depends on the frame.
        for (int picture = 0; picture < rate; ++picture) range[0].frame(1.0 / rate);
        CHECK(prey->hurt == doctest::Approx(12).epsilon(0.03));
        CHECK(prey->stunned == 1.5);
        CHECK(range.weapon->hitMonsterUIDs.empty());
    }
}

TEST_CASE("the laser's beam ends at its target, and bursts into sparks when the trigger is released") {
    Range range;
    range.weapon->inputs({}, 1, 0, {});
    CHECK(!range.weapon->firing); // the laser is still folded
    range.unfold();
    auto sparks = [&] {
        // Looked up anew on each call, as the burst is a child that comes and goes. Without one
        // the count is 0.
        auto burst = range.weapon->child<Particles>();
        return burst ? burst->amount : 0;
    };
    range.weapon->inputs({}, 1, 0, {});
    // Pressed and released without a step in between: no beam has appeared, so there is nothing
    // that could burst.
    range.weapon->inputs({}, 0, 0, {});
    CHECK(sparks() == 0);
    range.weapon->inputs({}, 1, 0, {});
    // The beam appears only in the second step after the trigger is pulled.
    range.steps(1);
    CHECK(!range.weapon->laser->isVisible());
    range.steps(1);
    CHECK(range.weapon->laser->isVisible());
    // 600 is the full length, reached when nothing is in the way.
    CHECK(range.beam() == 600);
    auto prey = put(ABOVE);
    range.steps(2);
    // From the cannon at -95 to the centre of the prey at -300 it is 205, so a beam of about 200
    // ends just short of the centre.
    CHECK(range.beam() == doctest::Approx(200).epsilon(0.01));
    prey->freeNow();
    // The beam follows the world one step late: right after the prey is gone it still has its old
    // length, and it grows back to 600 in the next step.
    range.steps(1);
    CHECK(range.beam() == doctest::Approx(200).epsilon(0.01));
    range.steps(1);
    CHECK(range.beam() == 600);
    range.weapon->inputs({}, 0, 0, {});
    CHECK(sparks() == 150);
    range.seconds(1);
    CHECK(sparks() == 0);
}

TEST_CASE("the laser's beam keeps its length when it is upgraded while it fires") {
    Range range;
    range.unfold();
    range.weapon->inputs({}, 1, 0, {});
    range.steps(3);
    // The variant changes while the trigger is held, and no new input follows. The beam has to
    // come back by itself, at its full length.
    Base::set(".laser.variant", 3);
    range.steps(2);
    CHECK(range.weapon->laser->isVisible());
    CHECK(range.beam() == 600);
}

TEST_CASE("the laser burns shots and bends towards monsters once these upgrades are bought") {
    Range range;
    range.unfold();
    auto shot = put(ABOVE, 10, "projectile", Const::LAYER_MONSTER_PROJECTILES);
    // Stands 30 to the side of the straight beam, so it can be hurt only once the beam bends.
    auto aside = put({30, -400});
    range.weapon->inputs({}, 1, 0, {});
    range.steps(5);
    CHECK(shot->absorbed == 0);
    CHECK(aside->hurt == 0);
    Base::set(".laser.hitprojectiles", true);
    range.steps(3);
    CHECK(shot->absorbed > 0);
    // With the shot gone, the monster at the side is the only target left.
    shot->freeNow();
    // Switched on and straight off again. The checks below expect the bend to stay, so what has
    // been bought isn't taken back by a later false.
    Base::set(".laser.bend", true), Base::set(".laser.bend", false);
    range.steps(30);
    CHECK(aside->hurt > 0);
    // A positive angle leans to the right, where the monster is: 30 sideways over 305 upwards is
    // about 0.1 in radians, twice the limit.
    CHECK(range.weapon->laser->rotation() > 0.05);
    Base::set(".laser.aimline", true);
    range.steps(1);
    // The second point is the far end of the line, in the weapon's own coordinates. It must be
    // converted before it is compared with the monster's place.
    Vec2 promised = range.weapon->child<Line>("AimLine")->points[1];
    CHECK(range.weapon->toGlobal(promised).distanceTo(aside->globalPosition()) < 20);
}

TEST_CASE("keys and pointer move the laser along the cupola, and a second laser the other way") {
    struct {
        const char* what;
        Vec2 keys, pointer;
        double way, twinsWay;
    } cases[] = {{"keys", {1, 0}, {}, 1, -1},
                 {"the pointer on the left", {}, {-300, -100}, -1, 1},
                 {"the pointer below on the right", {}, {100, 200}, 1, -1},
                 {"nothing", {}, {}, 0, 0}};
    for (auto& test : cases) {
        CAPTURE(test.what);
        Range range(2);
        // The mouse option is on in all four cases. The keys must work all the same, and an empty
        // pointer must not move anything.
        Options->useMouseKolvGameplay = true;
        auto twin = Range::laser(1);
        CHECK(twin->inverse);
        range.unfold();
        // The two shares travel in one Vec2: x belongs to the first laser and y to its twin.
        auto place = [&] { return Vec2(range.weapon->pathProbe->share(), twin->pathProbe->share()); };
        Vec2 before = place();
        CHECK(before.y - before.x > 0.1); // at rest the two lasers stand apart, so that both are visible
        for (int step = 0; step < 30; ++step) {
            for (auto weapon : {range.weapon, twin}) weapon->inputs(test.keys, 0, 0, test.pointer);
            range.steps(1);
        }
        Vec2 way = place() - before;
        // Rounding to 0.01 turns a tiny drift into 0, so sign() gives exactly -1, 0 or 1.
        CHECK(sign(snapped(way.x, 0.01)) == test.way);
        CHECK(sign(snapped(way.y, 0.01)) == test.twinsWay);
    }
}

TEST_CASE("each speed upgrade moves the laser farther, both in a quarter of a second and in a whole one") {
    double shortWay = 0, longWay = 0;
    for (double mod : {1.0, 1.4, 1.8, 2.3}) {
        CAPTURE(mod);
        Range range;
        Base::set(".laser.movespeedmod", mod);
        // Starting at one end of the cupola leaves the whole way free, so that the fast lasers
        // aren't stopped early by the other end.
        range.weapon->pathProbe->setShare(0);
        range.unfold();
        range.weapon->inputs({1, 0}, 0, 0, {});
        range.seconds(0.25);
        // exchange() stores the new share and returns that of the previous round, so each upgrade
        // is compared with the one before it, and the first with 0.
        CHECK(range.weapon->pathProbe->share() > std::exchange(shortWay, range.weapon->pathProbe->share()));
        range.seconds(0.75);
        CHECK(range.weapon->pathProbe->share() > std::exchange(longWay, range.weapon->pathProbe->share()));
    }
}

TEST_CASE("a laser that a client fires burns the host's monster, and all machines see the beam") {
    Crew crew(2);
    Base::set(".kolv.mainweapons", 2); // adds the laser to the test gun
    crew.steps(6);
    // Taken from the host after the second weapon was added, and handed to both guests below, so
    // that all three machines reckon with the same values.
    Dict rules = Data->serialize();
    auto weapon = [&](size_t machine) {
        // Choosing the machine is a side effect the tests rely on: in the loop below,
        // REQUIRE(weapon(machine)) is what makes the lines after it act on that machine.
        crew.on(machine);
        return as<LaserWeapon>(Crew::station()->getControlledWeapons().at(1));
    };
    Prey* prey[3];
    for (size_t machine : {0, 1, 2}) {
        REQUIRE(weapon(machine));
        if (machine > 0) Data->replaceAll(rules);
        prey[machine] = put(ABOVE);
        Level->monstersByTeamId["team1"] = prey[machine];
    }
    crew.sitDown(1);
    crew.tap(1, "kolv_battle");
    crew.seconds(0.7);
    crew[1].press("kolv1_fire");
    crew.seconds(1);
    // These two machines don't steer the laser. What they show comes from the packets alone, yet
    // the beam must end at their own prey.
    for (size_t other : {0, 2}) {
        CHECK(weapon(other)->firing);
        CHECK(weapon(other)->laser->isVisible());
        CHECK(weapon(other)->laser->endpoint().length() == doctest::Approx(200).epsilon(0.01));
    }
    crew.on(1);
    // The trigger was held for one second, so the prey has lost one second's worth of damage.
    CHECK(prey[1]->hurt == doctest::Approx(Base::get(".laser.dps")).epsilon(0.05));
    crew[1].press("ui_left");
    crew.seconds(1);
    crew[1].release("kolv1_fire"), crew[1].release("ui_left");
    // Time for the last hits and the last position to reach the others before the sums are
    // compared.
    crew.seconds(0.5);
    CHECK(prey[0]->hurt == doctest::Approx(prey[1]->hurt));
    double there = weapon(1)->pathProbe->share();
    // Clearly left of the middle at 0.5, so the comparison below isn't met by lasers that never
    // moved.
    CHECK(there < 0.45);
    for (size_t other : {0, 2}) {
        CHECK(!weapon(other)->firing);
        CHECK(weapon(other)->pathProbe->share() == doctest::Approx(there));
    }
}

TEST_CASE("a damaged packet about the laser changes nothing") {
    Range range;
    // Builds the state as the laser expects it: four bytes for the position as a float, then one
    // for the trigger.
    auto packet = [](float position, uint8_t fires) {
        Bytes bytes(5);
        std::memcpy(bytes.data(), &position, 4);
        bytes[4] = fires;
        return bytes;
    };
    // Three wrong lengths around the right one of 5, two positions outside 0 to 1, and NAN. The
    // last is a case of its own, since every comparison with it is false and a test for "below 0
    // or above 1" would let it pass.
    for (auto& bad : {Bytes{}, Bytes(4), Bytes(6), packet(1.5f, 1), packet(-0.1f, 1), packet(NAN, 1)}) {
        range.weapon->setDeltaData(bad);
        CHECK(!range.weapon->firing);
        CHECK(range.weapon->remotePosition == 0.5);
    }
    // The counterpart to the loop: a sound packet of the same form does take effect. 0.25 is exact
    // as a float, so it can be compared with ==.
    range.weapon->setDeltaData(packet(0.25f, 1));
    CHECK(range.weapon->firing);
    CHECK(range.weapon->remotePosition == 0.25);
}
