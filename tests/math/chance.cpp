/*
 * Checks the random numbers, hashes and noise that the game's worlds are built from. Fixed results
 * pin the exact sequence for a seed, because a change there would alter what a given seed
 * produces. The other cases look at the spread and bounds of many draws, at going on from a saved
 * state, and at extreme input. The limits for spread leave room for chance, but the seeds are
 * fixed, so a run gives the same result each time.
 */
#include "engine/math/Hash.h"
#include "engine/math/Noise.h"
#include "engine/math/Random.h"
#include <cmath>
#include <doctest/doctest.h>
#include <vector>

TEST_CASE("a seed gives the same draws on every machine") {
    Random dice(42 ^ otherDice());
    CHECK(dice.whole() == 3344234869);
    CHECK(dice.real() == 0.41186727653257549);
    CHECK(dice.real(5, -5) == -4.3156561232171953);
    CHECK(dice.whole(1, 6) == 2);
    CHECK(dice.normal(10, 2) == 9.6728081307373941);
    CHECK(dice.pick({'a', 'b', 'c'}) == 'c');
    CHECK(hashOf(Vec2i(-3, 7)) == 0x0a5c61067895bd4a);
    CHECK(hashOf("team1") == 0xbaae6e48a5a88a47);
    CHECK(Noise{.seed = 42 ^ otherDice(), .octaves = 3}.at(12.5, -80) == -0.51193388166534282);
}

TEST_CASE("a random generator goes on from its saved seed and state") {
    Random first(7), second;
    // One draw moves the state on, so copying the seed alone would not be enough for the second
    // generator.
    first.whole();
    second.setSeed(first.seed());
    second.setState(first.state());
    CHECK(first.whole() == second.whole());
    first.setSeed(7);
    CHECK(first.whole() == Random(7).whole());
}

TEST_CASE("draws are even and keep their bounds") {
    // One draw for each of many seeds, as objects do that use their id as seed.
    int counts[6] = {};
    double sum = 0, squares = 0;
    for (int id = 0; id < 60000; ++id) {
        Random dice(id);
        // The bounds are given the wrong way round on purpose, and the result must still lie
        // between 1 and 6.
        int eyes = dice.whole(6, 1);
        REQUIRE((eyes >= 1 && eyes <= 6));
        ++counts[eyes - 1];
        double x = dice.normal();
        sum += x;
        squares += x * x;
    }
    // 60000 draws over six faces make 10000 each, and about 400 more or less is allowed.
    for (int count : counts) CHECK(count == doctest::Approx(10000).epsilon(0.04));
    CHECK(std::fabs(sum / 60000) < 0.02);
    CHECK(squares / 60000 == doctest::Approx(1).epsilon(0.03));

    Random dice;
    dice.whole(INT32_MIN, INT32_MAX); // the widest range must not overflow
    CHECK(dice.whole(3, 3) == 3);
    // An empty list has nothing to pick, so the result is a default value.
    CHECK(dice.pick(std::vector<int>()) == 0);
}

TEST_CASE("hashes of joined texts need no joined text") {
    // The second argument is the hash so far, so a text can be hashed in pieces from left to
    // right.
    CHECK(hashOf(".health", hashOf("team1")) == hashOf("team1.health"));
    static_assert(hashOf(Vec2i(1, 2)) != hashOf(Vec2i(2, 1)));
}

TEST_CASE("noise is smooth, fills its range and follows its seed") {
    Noise hills{.seed = 3}, others{.seed = 4};
    double least = 0, most = 0, steepest = 0, difference = 0;
    for (int i = 0; i < 200000; ++i) {
        // i walks a grid of 500 columns and 400 rows, 7.3 apart: i = 501 is column 1 in row 1.
        // Both axes cross zero, so negative places are covered too.
        double x = i % 500 * 7.3 - 1800, y = i / 500 * 7.3 - 1400, here = hills.at(x, y);
        least = std::min(least, here);
        most = std::max(most, here);
        steepest = std::max(steepest, std::fabs(hills.at(x + 0.1, y) - here));
        difference = std::max(difference, std::fabs(others.at(x, y) - here));
    }
    CHECK(least >= -1);
    CHECK(least < -0.85);
    CHECK(most <= 1);
    CHECK(most > 0.85);
    CHECK(steepest < 0.01);
    CHECK(difference > 1);
    // Such a place is far beyond the range of whole numbers for a cell, and the noise must answer
    // 0.
    CHECK(hills.at(1e300, 5) == 0);
}
