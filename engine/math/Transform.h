// Position, rotation and scale of a node relative to its parent; a negative scale mirrors.
//   Transform onScreen = camera * monster * eye;      the frames from the outermost to the innermost
//   Vec2 tip = onScreen.toOuter({12, 0});             from its own points to the outermost ones ...
//   Vec2 own = onScreen.toInner(mousePosition);       ... and back
#pragma once
#include "engine/math/Rect.h"

struct Transform {
    Vec2 x{1, 0}, y{0, 1}; // the node's axes, in the coordinates of its parent
    Vec2 position;

    constexpr Transform() = default;
    constexpr Transform(Vec2 x, Vec2 y, Vec2 position) : x(x), y(y), position(position) {}
    explicit Transform(Vec2 position, double rotation = 0, Vec2 scale = Vec2::ONE, double skew = 0)
        : x(scale.x, 0), y(0, scale.y), position(position) {
        if (rotation == 0 && skew == 0) return; // most nodes aren't rotated: saves sine and cosine
        x = Vec2::fromAngle(rotation) * scale.x;
        y = Vec2::fromAngle(rotation + skew + PI / 2) * scale.y;
    }
    constexpr bool operator==(const Transform&) const = default;

    // A mirror image has two descriptions: a scale of (-1, 1) is read back as half a turn and (1, -1).
    double rotation() const { return x.angle(); }
    Vec2 scale() const { return {x.length(), mirrored() ? -y.length() : y.length()}; }
    double skew() const { return wrapAngle((mirrored() ? -y : y).angle() - x.angle() - PI / 2); }
    constexpr bool mirrored() const { return x.cross(y) < 0; }

    constexpr Vec2 toOuter(Vec2 point) const { return direction(point) + position; }
    constexpr Vec2 toInner(Vec2 point) const { return inverse().toOuter(point); }
    constexpr Vec2 direction(Vec2 v) const { return x * v.x + y * v.y; } // turned and scaled, but not moved
    constexpr Rect toOuter(const Rect& r) const { // the upright rectangle around the turned one
        Vec2 a = toOuter(r.position), b = toOuter(r.end());
        return Rect::between(a, b).expanded(a + x * r.size.x).expanded(a + y * r.size.y);
    }

    constexpr Transform operator*(const Transform& inner) const {
        return {direction(inner.x), direction(inner.y), toOuter(inner.position)};
    }
    constexpr Transform inverse() const { // a scale of 0 has no inverse: all points give zero
        double area = x.cross(y);
        if (area == 0) return {Vec2(), Vec2(), Vec2()};
        Transform back({y.y / area, -x.y / area}, {-y.x / area, x.x / area}, {});
        back.position = -back.direction(position);
        return back;
    }

    const float* floats() const { return &x.x; } // x, y, position: six numbers in a row, column by column
};
static_assert(sizeof(Transform) == 6 * sizeof(float));
