/*
 * Checks the small number helpers, vectors and colours at their edges: signs, half values, ends of
 * ranges, overflow and malformed text. Each case stands alone, and angles are in radians.
 */
#include "engine/math/Colour.h"
#include "engine/math/Vec2.h"
#include <doctest/doctest.h>

TEST_CASE("positive angles turn clockwise on the screen") {
    Vec2 turned = Vec2::RIGHT.rotated(PI / 2);
    CHECK(nearly(turned, Vec2::DOWN));
    CHECK(Vec2i(Vec2(-3.6, 3.6)) == Vec2i(-3, 3));
}

TEST_CASE("reals become whole numbers without surprises") {
    CHECK(cut(-3.6) == -3);
    // C++ leaves a plain cast of NAN or of a number out of range undefined, so `cut` needs fixed
    // answers: 0 and the nearest limit.
    CHECK(cut(NAN) == 0);
    CHECK(cut(1e20) == INT32_MAX);
    CHECK(cut<int64_t>(-1e20) == INT64_MIN);
    CHECK(cut<int64_t>(9.3e18) == INT64_MAX);
    CHECK(roundHalfAway(2.5) == 3);
    CHECK(roundHalfAway(-2.5) == -3);
    CHECK(snapped(-7, 5) == -5);
    CHECK(sign(0) == 0);
    CHECK(sign(-0.2) == -1);
}

TEST_CASE("wrapping folds into a half-open range") {
    CHECK(wrap(-1, 0, 5) == 4);
    CHECK(wrap(5, 0, 5) == 0);
    CHECK(wrap(-0.5, 0, 5) == 4.5);
    // -1e-20 + 5 rounds to exactly 5, which is outside the half-open range, so it has to become 0.
    CHECK(wrap(-1e-20, 0, 5) == 0);
    CHECK(wrap(7, 3, 3) == 3);
    CHECK(wrapAngle(PI) == -PI);
}

TEST_CASE("angles blend the shorter way round") {
    CHECK(angleDifference(170 * DEGREE, -170 * DEGREE) == doctest::Approx(20 * DEGREE));
    CHECK(wrapAngle(lerpAngle(-170 * DEGREE, 170 * DEGREE, 0.75)) == doctest::Approx(175 * DEGREE));
}

TEST_CASE("easing toward a goal does not depend on the frame rate") {
    // `fast` is what remains after one frame at 120 per second. Two such frames must cover the
    // same 0.1 as one frame at 60.
    double fast = 1 - perFrame(0.1, 1 / 120.0);
    CHECK(1 - fast * fast == doctest::Approx(0.1));
    CHECK(atRate(10, 0.05) == 0.5);
    CHECK(atRate(10, 3) == 1);
}

TEST_CASE("colours survive the way to a text or a hue and back") {
    CHECK(Colour::fromHex("#0d2b45").toHex() == "0d2b45ff");
    CHECK(Colour::fromHex("0D2B4580").toHex() == "0d2b4580");
    // Several of these have six characters, so a check of the length alone would let the space,
    // the sign and the 0x through.
    for (const char* wrong : {"", "#12345", "12 456", "-12345", "0x1234", "gg0000"})
        CHECK(Colour::fromHex(wrong) == Colour::WHITE);
    for (double hue : {0.0, 0.1, 0.3, 0.5, 0.7, 0.95}) {
        Colour colour = Colour::fromHsv(hue, 0.6, 0.8);
        CHECK(colour.hue() == doctest::Approx(hue));
        CHECK(colour.saturation() == doctest::Approx(0.6));
        CHECK(colour.value() == doctest::Approx(0.8));
    }
    CHECK(nearly(Colour::fromHsv(1 / 6.0, 1, 1), Colour(1, 1, 0)));
}
