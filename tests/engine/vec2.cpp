/*
 * Checks Vec2's turning direction and Vec2i's rounding towards zero, -3.6 giving -3.
 */
#include "engine/math/Vec2.h"
#include <doctest/doctest.h>

TEST_CASE("positive angles turn clockwise on the screen") {
    Vec2 turned = Vec2::RIGHT.rotated(M_PI / 2);
    CHECK(turned.distanceTo(Vec2::DOWN) < 1e-6);
    CHECK(Vec2i(Vec2(-3.6, 3.6)) == Vec2i(-3, 3));
}
