// Spheres in flight: what they do to rock, how long they live, and how their player can use them.
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/BallSplitArea.h"
#include "content/tarrow/tarrow2/Explode.h"
#include "engine/render/Sprite.h"
#include "tests/spheres/Range.h"
#include <numeric>

namespace {
// Builds a square of rock with the Tarrow's place in the middle. The size should be odd, so that
// there is a middle: size 5 with '2' gives "22T22" as its third row.
Rows solid(int size, char rock) {
    Rows rows(size_t(size), std::string(size_t(size), rock));
    rows[size_t(size / 2)][size_t(size / 2)] = 'T';
    return rows;
}
// Columns are counted from the middle and rows from the top: size 31 covers x from -15 to 15 and y
// from 0 to 30.
int openCells(const Map& map, int size) {
    int open = 0;
    for (int y = 0; y < size; ++y)
        for (int x = -size / 2; x <= size / 2; ++x) open += map.isTileEmpty({x, y});
    return open;
}
} // namespace

TEST_CASE("a sphere in solid rock lives some 12 seconds and breaks 12 to 17 tiles") {
    constexpr int SHOTS = 24, SIZE = 31;
    double life = 0, broken = 0;
    for (int shot = 0; shot < SHOTS; ++shot) {
        Range range(solid(SIZE, '2'), uint64_t(shot + 1));
        // The shots are 15 degrees apart and start at 3.75, so none flies exactly along an axis,
        // where it could bounce to and fro on one line.
        Pinball* sphere = range.shoot(Vec2::fromAngle((shot + 0.25) * TAU / SHOTS));
        // A step may delete the sphere, so the loop asks this pointer and not the raw one before
        // it touches the sphere again.
        Weak<Pinball> alive = sphere;
        double time = 0;
        int inside = 0;
        while (alive && !alive->isDestroyed && time < 40) {
            range.steps(1);
            time += STEP;
            if (!alive) break;
            Map& map = *range.trial->map;
            Tile* tile = map.getTile(map.getTileCoord(alive->globalPosition()));
            // A tile without health may still be in the map, so only one with health left counts
            // as rock around the sphere.
            inside += tile && tile->health > 0;
        }
        CHECK(inside == 0);
        // Each shot adds a 24th of its time, so the sum is already the mean.
        life += time / SHOTS;
        // Takes off one cell, as the Tarrow's own place was open from the start.
        broken += double(openCells(*range.trial->map, SIZE) - 1) / SHOTS;
    }
    CHECK(life > 10);
    CHECK(life < 14);
    CHECK(broken > 12);
    CHECK(broken < 17);
}

TEST_CASE("a sphere at 440 pixels a second doesn't get into the rock") {
    Range range(solid(9, '5'));
    range.set("spherespeed", 440);
    Pinball* sphere = range.shoot({1, 0.37});
    Map& map = *range.trial->map;
    for (int i = 0; i < 200 && !sphere->isDestroyed; ++i) {
        // Restores the full speed again and again, so the test keeps its hardest case even if
        // bounces slow the sphere down.
        if (i % 3 == 0) sphere->setVelocity(sphere->velocity().normalized() * 440);
        range.steps(1);
        CHECK(!map.getTile(map.getTileCoord(sphere->globalPosition())));
    }
}

TEST_CASE("a sphere does more damage the more squarely it strikes, and most with its first hit") {
    // The share is 1 minus the sine of the angle to the wall's normal: 1 at 0 degrees and 0.29 at
    // 45. At 80 it would be 0.015, and the test expects no hit at all.
    for (auto [angle, share] : {std::pair(0.0, 1.0), {45.0, 1 - std::sqrt(0.5)}, {80.0, 0.0}}) {
        Range range({"111111111111", "1..........1", "1..........1", "1..T.......1", "1..........1",
                     "1..........1", "111111111111"});
        Map& map = *range.trial->map;
        range.set("spherefractiondamage", 0);
        std::vector<double> damage;
        for (int y = 0; y <= 7; ++y)
            for (int x = -6; x <= 6; ++x)
                if (Tile* tile = map.getTile({x, y})) {
                    // Far more health than a blow takes, so no tile breaks and changes the wall.
                    tile->maxHealth = 10000, tile->health = 10000;
                    tile->tileHit.connect(
                        tile, [&](Vec2, double hit, std::string, std::string) { damage.push_back(hit); });
                }
        Pinball* sphere = range.shoot({1, 0});
        // Starts close to the right wall. The steep shot starts 50 higher, as it flies mostly
        // downwards.
        sphere->setPosition(map.getTilePos({4, 3}) - Vec2(0, angle > 60 ? 50 : 0));
        sphere->setVelocity(Vec2::fromAngle(angle * DEGREE) * 100);
        double time = 0;
        while (damage.empty() && (time += STEP) < (angle > 60 ? 0.2 : 2)) range.steps(1);
        CAPTURE(angle);
        if (share == 0) {
            CHECK(damage.empty());
            continue;
        }
        REQUIRE(damage.size() >= 1);
        // Comes to 5.4 for a square hit and to about 1.58 at 45 degrees. The factor 3 holds for
        // the first hit, and the next check shows that it is used up.
        CHECK(damage[0] == doctest::Approx(1.8 * share * 3).epsilon(0.03));
        CHECK(sphere->damageModNextHit == 1);
    }
}

TEST_CASE("a sphere between indestructible tiles ends at its sixth touch") {
    Range range({"555555", "5.T..5", "555555"});
    // No tile can break, so the walls stay closed and the sphere can end only by its touches or
    // its age.
    for (int x = -4; x <= 4; ++x)
        for (int y = -1; y <= 3; ++y)
            if (Tile* tile = range.trial->map->getTile({x, y})) tile->setMark("destructable", false);
    Pinball* sphere = range.shoot({1, 0});
    int touches = 0;
    sphere->touched.connect(sphere, [&] { ++touches; });
    for (int i = 0; i < 600 && !sphere->isDestroyed; ++i) range.steps(1);
    CHECK(touches == 6);
}

TEST_CASE("a sphere with the upgrade for it also hits the tiles beside the one that it strikes") {
    Range range({"1111111", "1.T...1", "1111111", "1111111", "1111111"});
    range.set("pinballdestroyadjacenttiles", true);
    range.set("spherebasedamage", 100);
    // Taken before the shot, from where the Tarrow is now, so the three tiles checked at the end
    // are the one right below and its two neighbours.
    Vec2i below = range.trial->map->getTileCoord(range.at()) + Vec2i::DOWN;
    Pinball* sphere = range.shoot({0, 1});
    range.seconds(0.1);
    // Puts the sphere back and sends it straight down, so that it strikes the middle tile and the
    // outer two can only fall to the upgrade.
    sphere->setPosition(range.at());
    sphere->setVelocity({0, 150});
    range.seconds(0.6);
    for (int x : {-1, 0, 1}) CHECK(!range.trial->map->getTile(below + Vec2i(x, 0)));
}

TEST_CASE("spheres load one after the other, and about half of them at once after a wave") {
    Range range;
    range.set("totalspheres", 3);
    range.seconds(3.9);
    CHECK(range.tarrow->remainingSpheres == 0);
    range.seconds(0.2);
    CHECK(range.tarrow->remainingSpheres == 1);
    range.seconds(8);
    CHECK(range.tarrow->remainingSpheres == 2);
    range.fly({1, 0});
    range.steps(1);
    range.tarrow->ballHit();
    CHECK(spheresOf(*range.tarrow).size() == 1);
    CHECK(range.tarrow->remainingSpheres == 1);
    range.fly({});
    range.tarrow->ballHit(); // shoots nothing, as the stick points nowhere
    CHECK(range.tarrow->remainingSpheres == 1);

    // Sets the loading by hand, no sphere and one second to go, so that the results below are
    // exact and don't depend on the seconds before.
    range.tarrow->remainingSpheres = 0;
    range.tarrow->currentSphereReload = 1;
    Data->apply("team1.monsters.wavepresent", true);
    range.tarrow->exitStation();
    CHECK(range.tarrow->remainingSpheres == 1); // 0.55 x 3 x 9 = 14.85 seconds of loading come at once
    CHECK(range.tarrow->currentSphereReload == doctest::Approx(6.85));
}

TEST_CASE("a disc bats a sphere back at each return, and lets out what was shot inside of it") {
    Range range({"5555555555555", "5...........5", "5.....T.....5", "5...........5", "5555555555555"});
    range.set("reflectsphere", true);
    range.set("reflectlifetime", 10);
    range.set("actioncooldown", 12);
    range.tarrow->collectHit();
    REQUIRE(range.tarrow->ballReflectArea);
    range.steps(2);
    Pinball* sphere = range.shoot({1, 0});
    int turns = 0;
    // Positive because the sphere is shot to the right, so the first step doesn't count as a turn.
    double before = 1;
    for (int i = 0; i < 240 && !sphere->isDestroyed; ++i) {
        range.steps(1);
        bool isNear = std::abs(sphere->globalPosition().x - range.at().x) < 60;
        // A change of direction counts only within 60 pixels of the Tarrow, where the disc is.
        // Turns at the side walls happen further away and are left out.
        if (isNear && sphere->velocity().x * before < 0) ++turns;
        before = sphere->velocity().x;
        // The sphere starts inside the disc and must pass through it on its way out.
        if (i < 20) CHECK(before > 0);
    }
    CHECK(turns >= 2);
    CHECK(turns <= 5);
    // If this did start a disc, that would still be there after 8 of its 10 seconds, and the last
    // check would fail.
    range.tarrow->collectHit(); // does nothing, as the disc is cooling down
    range.seconds(8);
    CHECK(!range.tarrow->ballReflectArea);
}

TEST_CASE("blades cut a sphere in two, and have to recharge only if they caught one") {
    Range range;
    range.set("spheresplit", true);
    range.set("splitlifetime", 0.7);
    range.set("actioncooldown", 12);
    range.tarrow->collectHit();
    // Longer than the 0.7 seconds that the blades last, so they have ended without a catch.
    range.seconds(1.2);
    CHECK(range.tarrow->ballActionCooldown == 0);
    range.shoot({1, 0});
    // The sphere has to be in flight already, close to the Tarrow, for the blades to catch it.
    range.tarrow->collectHit();
    range.steps(6);
    auto halves = spheresOf(*range.tarrow);
    REQUIRE(halves.size() == 2);
    for (Pinball* half : halves) {
        CHECK(half->generation == 2);
        CHECK(half->size == doctest::Approx(0.7));
        // The sphere flew to the right, but its halves leave almost straight up and down, within
        // some 26 degrees.
        CHECK(std::abs(half->velocity().normalized().y) > 0.9);
    }
    CHECK(range.tarrow->ballActionCooldown > 11);
}

TEST_CASE("an implosion breaks the rock around it, and recharges sooner if it caught no sphere") {
    Range range(solid(15, '1'));
    range.set("explodespheres", true);
    range.set("explodespheresradius", 1.8);
    range.set("actioncooldown", 12);
    range.tarrow->collectHit();
    range.seconds(1.1);
    // Nothing was caught, so the wait is far shorter than the full 12 seconds.
    CHECK(range.tarrow->ballActionCooldown < 2);
    range.tarrow->ballActionCooldown = 0;
    // Counted after the first implosion, so that only the rock broken by the second one goes into
    // the result.
    int before = openCells(*range.trial->map, 15);
    int tiles = 0, blows = 0; // tiles around the implosion, and the hits that they take
    // The Tarrow's place in a map of 15 is x 0, y 7, so this covers the eight tiles around it. The
    // place itself holds no tile and is skipped.
    for (int y = 6; y <= 8; ++y)
        for (int x = -1; x <= 1; ++x)
            if (Tile* tile = range.trial->map->getTile({x, y}))
                ++tiles, tile->tileHit.connect(tile, [&] { ++blows; });
    range.shoot({1, 0});
    range.tarrow->collectHit();
    range.seconds(0.2);
    CHECK(spheresOf(*range.tarrow).empty());
    CHECK(range.trial->child<Explode>());
    range.seconds(8);
    CHECK(!range.trial->child<Explode>());
    int broken = openCells(*range.trial->map, 15) - before;
    CHECK(broken >= 4);
    CHECK(blows > 0);
    CHECK(blows < 8 * tiles); // a tile breaks after about four blows
    CHECK(range.tarrow->ballActionCooldown > 0);
}

TEST_CASE("a player sees and hears when the implosion has recharged, also in a continued run") {
    Range range;
    range.set("explodespheres", true);
    auto lens = range.tarrow->descendant<Sprite>("Lens");
    range.seconds(0.1);
    CHECK(!lens->isVisible());
    // Nobody pulled the trigger here, so the lens has to follow the cooldown itself and not the
    // moment when the implosion starts. It shows at 0.5 seconds, the sound comes by 1.1, and the
    // lens is gone by 1.7.
    range.tarrow->ballActionCooldown = 1; // as in a saved run
    range.seconds(0.5);
    CHECK(lens->isVisible());
    range.seconds(0.6);
    CHECK(range.tarrow->descendant<Sound>("ExplodeReady")->shouldPlay);
    range.seconds(0.6);
    CHECK(!lens->isVisible());
}
