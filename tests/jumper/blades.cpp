// The weapons of the third Tarrow, the jumper: blades that bounce, stick and burst, and the big star.
#include "content/map/tile/Tile.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tarrow/tarrow3/Kunai.h"
#include "content/tarrow/tarrow3/KunaiTrajectoryPredictor.h"
#include "tests/jumper/Course.h"

namespace {
struct Range : Course {
    explicit Range(const Rows& rows) : Course(rows, 1) { aimByPad(); }
    void aim(Vec2 way) { jumper->aimDirectionInput = way.limitLength(); }
    // Blades are siblings of the jumper in the tree. Returns the first that isn't dying, or null.
    Kunai* flying() const {
        for (auto& node : jumper->parent()->children())
            if (auto blade = as<Kunai>(node.get()); blade && !blade->isDying()) return blade;
        return nullptr;
    }
    // Starting the automatic fire throws at once, and clearing the flag stops further blades.
    // Returns null if nothing was thrown, as without an aim. Earlier blades must be gone, or one
    // of them may be returned.
    Kunai* throwOne(Vec2 way) {
        aim(way);
        jumper->startAutoShoot();
        jumper->autoShoot = false;
        return flying();
    }
    Tile* tile(Vec2i cell) const { return Level->map->getTile(cell); }
};
// T stands in the middle column, from which the x of a cell counts, while y counts from the top
// row. The wall to the right of T is thus {7, 2}.
const Rows WALL{"111111111111111", "1.............1", "1......T......1", "111111111111111"};

Rows cave(Random& dice) {
    Rows rows(15, std::string(25, '1'));
    // Leaves the border solid, so that blades stay inside, and opens about three quarters of the
    // rest.
    for (int y = 1; y < 14; ++y)
        for (int x = 1; x < 24; ++x)
            if (dice.chance(0.75)) rows[size_t(y)][size_t(x)] = '.';
    // Set after the dice, so that the jumper has its place and a floor below in each cave.
    rows[7][12] = 'T';
    rows[8][12] = '1';
    return rows;
}
} // namespace

TEST_CASE("holding the throw key digs from afar: a soft tile with one blade, a hard one with three") {
    struct Case {
        double health;
        int blades;
    };
    for (auto [health, blades] : {Case{3, 1}, {12, 3}}) {
        INFO(health);
        Range range(WALL);
        Tile* wall = range.tile({7, 2});
        REQUIRE(wall);
        wall->health = wall->maxHealth = int(health);
        range.aim({1, 0});
        range.press("tarrow3_throw", 1);
        int thrown = 0;
        bool wasReady = true;
        double time = range.until([&] {
            bool ready = range.jumper->isReady("kunai");
            // Counts the moments when readiness ends, which is once for each throw, since it stays
            // false during the cooldown.
            thrown += wasReady && !ready;
            wasReady = ready;
            return !range.tile({7, 2});
        });
        range.release("tarrow3_throw", 1);
        CHECK(thrown == blades);
        // Allows 1.2 seconds for one blade and 2.8 for three, as each further blade has to wait
        // for the cooldown.
        CHECK(time < 0.3 + 0.8 * (blades - 1) + 0.9);
        range.seconds(2);
        CHECK(!range.flying());
    }
}

TEST_CASE("a blade glances off rock that it hits at a flat angle, three times at most") {
    Range range({"1111111111111111111111111", "1.......................1", "1.......................1",
                 "1...........T...........1", "1111111111111111111111111"});
    // The underside of the ceiling: the middle of a tile in row 0 plus half a cell, as y grows
    // downwards.
    double ceiling = Level->map->getTilePos({0, 0}).y + CELL / 2;
    for (double degrees : {0.0, 54.0, 55.5, 80.0}) {
        INFO(degrees);
        BladeFlight flight{.place = {0, ceiling + 10},
                           .velocity = Vec2::UP.rotated(degrees * DEGREE) * Kunai::SPEED};
        double way = 100;
        auto touch = flight.advance(way);
        REQUIRE(touch);
        // The angle is measured from straight up, thus from the ceiling's normal: at 54 degrees
        // the blade sticks, at 55.5 it glances off.
        CHECK(touch->glances == (degrees >= 55));
        CHECK(touch->normal.distanceTo(Vec2::DOWN) < 0.01);
        CHECK(flight.place.y > ceiling - 0.01);
        if (touch->glances) CHECK(flight.velocity.length() == doctest::Approx(Kunai::SPEED * 0.85));
    }
    // This way is about 72 degrees off the normal, flat enough to glance, but the three bounces
    // are used up.
    BladeFlight last{.place = {0, ceiling + 10}, .velocity = Vec2(300, -100), .bounces = 3};
    double way = 100;
    CHECK(!last.advance(way)->glances);
    BladeFlight star{.place = {0, ceiling + 10}, .velocity = Vec2(300, -100), .mayGlance = false};
    way = 100;
    CHECK(!star.advance(way)->glances);
    // 85% of its speed of 42.8 would be 36.3, so this blade keeps the least speed of 40 instead.
    BladeFlight slow{.place = {0, ceiling + 10}, .velocity = Vec2(42, -8)};
    way = 100;
    CHECK(slow.advance(way)->glances);
    CHECK(slow.velocity.length() == doctest::Approx(40));
}

TEST_CASE("a blade ends where its preview says, and never inside the rock") {
    Random dice(7);
    int stuck = 0, glanced = 0;
    // Digs at least 4 caves, and then more, up to 40, until over 10 glances were seen.
    for (int mine = 0; mine < 4 || (glanced <= 10 && mine < 40); ++mine) {
        Range range(cave(dice));
        KunaiTrajectoryPredictor* preview =
            range.jumper->child<KunaiTrajectoryPredictor>("KunaiTrajectoryPredictor");
        for (int i = 0; i < 40; ++i) {
            range.until([&] { return !range.flying(); }, 3);
            range.aim(Vec2::fromAngle(dice.real(0, TAU)));
            // This may differ from the aim just set, so the preview and the throw both take it
            // from here.
            Vec2 way = range.jumper->getAimDirection("aim1_snap");
            range.jumper->cooldownManager->setCooldown("kunai", 0);
            preview->updatePrediction(range.place(), way * Kunai::SPEED);
            auto expected = preview->hitPoint;
            size_t turns = preview->bounces();
            // A blade may be gone before it hits anything; the weak pointer then turns empty.
            Weak<Kunai> blade = range.throwOne(way);
            REQUIRE(blade);
            blade->damage = 0; // so that the rock stays as it is
            range.until([&] { return !blade || blade->hasHit; }, 3);
            CHECK(bool(blade) == expected.has_value());
            if (!blade || !expected) continue;
            ++stuck, glanced += int(turns);
            CHECK(blade->flight.place.distanceTo(*expected) < 1);
            // Looks one unit back along the path. The blade's own place lies at the edge of the
            // rock, where the cell would be uncertain.
            Vec2 back = blade->flight.place - blade->flight.velocity.normalized();
            CHECK(!Level->map->getTile(Level->map->getTileCoord(back)));
        }
    }
    // Makes sure that enough throws got as far as the checks above, since those without a hit skip
    // them.
    CHECK(stuck > 80);
    CHECK(glanced > 10);
}

TEST_CASE("the big star opens a pocket around the tile that it hits, from every side") {
    for (Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, -1)}) {
        INFO(way.x << " " << way.y);
        Rows rows(13, std::string(21, '1'));
        rows[6][10] = 'T', rows[6][9] = rows[6][11] = '.';
        Range range(rows);
        range.jumper->throwShuriken(); // the jumper hasn't learnt this throw yet
        CHECK(!range.flying());
        range.set("tarrow3.hasshuriken", true);
        range.aim(way);
        range.jumper->throwShuriken();
        Kunai* star = range.flying();
        REQUIRE(star);
        CHECK(star->charged);
        CHECK(star->radius == doctest::Approx(1.5));
        int before = Level->map->getTileData().getRemainingMineableTileCount();
        range.seconds(3);
        // The star breaks 9 cells, but some of them were open already.
        CHECK(before - Level->map->getTileData().getRemainingMineableTileCount() >= 6);
        range.jumper->throwShuriken();
        CHECK(!range.flying()); // the star can't be thrown again at once
        // The full cooldown is 8 seconds, and 3 have passed.
        CHECK(range.jumper->cooldownManager->getRemaining("kunai_special") ==
              doctest::Approx(5).epsilon(0.05));
    }
}

TEST_CASE("a blade that glances off reveals the ore in the rock nearby") {
    Range range({"1111111111111111111111111", "111111111i111111111111111", "1111111111111111111111111",
                 "1...........T...........1", "1111111111111111111111111"});
    range.set("tarrow3.bouncesonarrange", 4);
    Vec2i ore{-3, 1};
    // The ore lies in row 1, behind the ceiling in row 2. `getTile` gives null for it until it is
    // revealed.
    REQUIRE(!range.tile(ore));
    // Rises one unit for every five to the left, about 79 degrees from straight up, so it meets
    // the ceiling flat enough to glance off.
    range.throwOne({-1, -0.2});
    range.seconds(2);
    CHECK(range.tile(ore));
}

TEST_CASE("a drill buff shortens the cooldown of blades and the big star, and a throw needs an aim") {
    struct Case {
        double buff, normal, star;
    };
    // A buff takes its share off the cooldown: 0.8 * (1 - 0.5) = 0.4 and 8 * (1 - 0.5) = 4. Blades
    // stop at 0.24, as 0.8 * 0.2 = 0.16 would be less. At a full buff the star keeps 0.017 seconds
    // instead of none.
    for (auto [buff, normal, star] : {Case{0, 0.8, 8}, {0.5, 0.4, 4}, {0.8, 0.24, 1.6}, {1, 0.24, 0.017}}) {
        INFO(buff);
        Range range(WALL);
        range.set("tarrow3.hasshuriken", true);
        range.set("tarrow3.kunaicooldown", 0.8);
        range.set("tarrow.drillbuff", buff);
        CHECK(!range.throwOne({}));
        // A throw that fails for want of an aim must not start the cooldown.
        CHECK(range.jumper->isReady("kunai"));
        range.throwOne({1, 0});
        // The star has a cooldown of its own, so it can follow the blade at once.
        range.jumper->throwShuriken();
        CHECK(range.jumper->cooldownManager->getRemaining("kunai") == doctest::Approx(normal));
        CHECK(range.jumper->cooldownManager->getRemaining("kunai_special") == doctest::Approx(star));
    }
}
