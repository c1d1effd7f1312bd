/*
 * Checks curves, easing functions, colour gradients and value curves against numbers that can be
 * worked out by hand. The cases share no state. Besides plain values they try the ends of a range,
 * places beyond them and empty or invalid input. Plain == stands where a result has to be exact,
 * `nearly` and `Approx` where rounding is allowed.
 */
#include "engine/math/Curve.h"
#include "engine/math/Easing.h"
#include "engine/math/Gradient.h"
#include "engine/math/ValueCurve.h"
#include <doctest/doctest.h>

TEST_CASE("a curve is measured along its way") {
    Curve corner({{{0, 0}}, {{12, 0}}, {{12, 12}}});
    CHECK(corner.length() == doctest::Approx(23).epsilon(0.05)); // the steps of the curve cut the corner
    CHECK(corner.at(-3) == Vec2(0, 0));
    CHECK(nearly(corner.at(7), {7, 0})); // between two baked points
    CHECK(corner.at(99) == Vec2(12, 12));
    // Clamping alone does not settle NAN, which compares false with any number, so the start of
    // the curve is its agreed answer.
    CHECK(corner.at(NAN) == Vec2(0, 0));
    CHECK(nearly(corner.direction(-1), Vec2::RIGHT));
    CHECK(nearly(corner.direction(99), Vec2::DOWN));
    Curve dense; // points that are much closer than a step
    for (int i = 0; i <= 100; ++i) dense.add({{i * 0.04, 0}});
    CHECK(dense.length() == doctest::Approx(4).epsilon(0.001));
    CHECK(Curve().at(5) == Vec2());
    CHECK(Curve().direction(5) == Vec2());
}

TEST_CASE("a bent curve keeps even steps and finds the nearest place on it") {
    // Two arcs that make half a circle. They are off by less than a thousandth of its radius.
    constexpr double R = 100, H = 55.2285;
    // The second and third entries of a point are its handles coming in and going out, as offsets:
    // the first arc leaves (100, 0) toward (100, 55.2285).
    Curve circle;
    circle.add({{R, 0}, {}, {0, H}});
    circle.add({{0, R}, {H, 0}, {-H, 0}});
    circle.add({{-R, 0}, {0, H}, {0, -H}});
    CHECK(circle.length() == doctest::Approx(PI * R).epsilon(0.002));
    // The last step is left out because it holds the rest: 62 steps of 5 cover 310 of about 314.
    for (size_t i = 1; i + 1 < circle.bakedPoints().size(); ++i)
        CHECK(circle.bakedPoints()[i].distanceTo(circle.bakedPoints()[i - 1]) ==
              doctest::Approx(5).epsilon(0.002));
    for (double angle : {0.3, 1.5, 2.8}) {
        CHECK(circle.nearestDistance(Vec2::fromAngle(angle) * 170) ==
              doctest::Approx(angle * R).epsilon(0.01));
        CHECK(circle.nearestPoint(Vec2::fromAngle(angle) * 30).length() == doctest::Approx(R).epsilon(0.001));
    }

    Curve sent({}, circle.step()); // a copy, as other machines build it from baked points
    for (Vec2 point : circle.bakedPoints()) sent.add({point});
    CHECK(sent.length() == doctest::Approx(circle.length()));
    CHECK(sent.bakedPoints().size() == circle.bakedPoints().size());

    Curve moved = circle;
    moved.move({0, 50});
    CHECK(nearly(moved.at(0), {R, 50}));
    CHECK(nearly(circle.at(0), {R, 0}));
}

TEST_CASE("an invalid point on a curve neither hangs the game nor fills the memory") {
    // A step of 0 makes no progress, and 1e30 cut into small steps would need more points than fit
    // in memory. Only the 4 given points may remain.
    Curve curve({{{0, 0}}, {{1e30, 0}}, {{NAN, 3}}, {{5, 5}}}, 0);
    CHECK(curve.bakedPoints().size() == 4);
}

TEST_CASE("every easing starts at 0, ends at 1 and keeps near them just inside") {
    for (int easing = 0; easing <= int(Easing::Bounce); ++easing)
        for (Way way : {Way::In, Way::Out, Way::InOut, Way::OutIn}) {
            CAPTURE(easing);
            CHECK(eased(0, Easing(easing), way) == 0);
            CHECK(eased(1, Easing(easing), way) == 1);
            // Results pinned at exactly 0 and 1 would pass the checks above and could still hide a
            // jump right beside them.
            CHECK(std::fabs(eased(1e-9, Easing(easing), way)) < 0.001);
            CHECK(std::fabs(eased(1 - 1e-9, Easing(easing), way) - 1) < 0.001);
        }
    CHECK(eased(0.5, Easing::Quad, Way::In) == 0.25);
    CHECK(eased(0.5, Easing::Quad, Way::Out) == 0.75);
    CHECK(eased(0.25, Easing::Quad, Way::InOut) == 0.125);
    CHECK(eased(0.25, Easing::Quad, Way::OutIn) == 0.375);
}

TEST_CASE("one number shapes an ease") {
    struct Case {
        double share, shape, result;
    };
    // Shape 2 is a power: 0.5 * 0.5 = 0.25. Shape 0.5 mirrors it: 1 - 0.25 * 0.25 = 0.9375. Shape
    // -2 eases both halves: 0.5 * 0.5 / 2 = 0.125. Shares outside 0 to 1 are clamped.
    for (auto [share, shape, result] : {Case{0.5, 2, 0.25},
                                        {0.75, 0.5, 0.9375},
                                        {0.25, -2, 0.125},
                                        {0.75, -2, 0.875},
                                        {0.5, 0, 0},
                                        {1, 0, 0},
                                        {7, 0.3, 1},
                                        {-7, 3, 0}}) {
        CAPTURE(share);
        CAPTURE(shape);
        CHECK(ease(share, shape) == doctest::Approx(result));
    }
}

TEST_CASE("gradients and value curves have values between, on and beyond their points") {
    // The points come unsorted, and two share 0.5. Sorting has to keep those two in the given
    // order, or the edge would turn round.
    Gradient fire{{{1, Colour::BLACK}, {0.5, Colour(1, 0, 0)}, {0.5, Colour(1, 1, 0)}}};
    CHECK(fire.at(0) == Colour(1, 0, 0)); // a hard edge: red before 0.5, yellow from there on
    CHECK(nearly(fire.at(0.75), Colour(0.5, 0.5, 0)));
    CHECK(fire.at(2) == Colour::BLACK);
    CHECK(Gradient().at(0.5) == Colour::WHITE);

    ValueCurve glow{{{0, 1}, {0.5, 3}, {1, 0, -6, 0}}};
    CHECK(glow.at(-1) == 1);
    CHECK(glow.at(0.25) == 2);
    CHECK(glow.at(0.5) == 3);
    // The curve reaches the point with the slope that was set there.
    CHECK((glow.at(1 - 1e-6) - glow.at(1)) / 1e-6 == doctest::Approx(6).epsilon(0.001));
}
