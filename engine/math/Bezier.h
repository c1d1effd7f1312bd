// A point on a Bézier arc from the first to the last of the given points. Curve.h has longer paths.
#pragma once
#include "engine/math/Vec2.h"

constexpr Vec2 bezier(Vec2 a, Vec2 b, Vec2 c, double share) {
    return a.lerp(b, share).lerp(b.lerp(c, share), share);
}
constexpr Vec2 bezier(Vec2 a, Vec2 b, Vec2 c, Vec2 d, double share) {
    return bezier(a, b, c, share).lerp(bezier(b, c, d, share), share);
}
constexpr Vec2 bezier(Vec2 a, Vec2 b, Vec2 c, Vec2 d, Vec2 e, double share) {
    return bezier(a, b, c, d, share).lerp(bezier(b, c, d, e, share), share);
}
