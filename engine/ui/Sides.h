// Distances at the four sides of a rectangle, for margins and padding.
#pragma once
#include "engine/core/Value.h"
#include "engine/math/Rect.h"

struct Sides {
    float left = 0, top = 0, right = 0, bottom = 0;

    constexpr Sides() = default;
    constexpr Sides(double all) : Sides(all, all, all, all) {}
    constexpr Sides(double left, double top, double right, double bottom)
        : left(float(left)), top(float(top)), right(float(right)), bottom(float(bottom)) {}
    // Files write one number for all sides, [across, down] or [left, top, right, bottom].
    static Sides fromValue(const Value& value) {
        if (value.isNumber()) return value.real();
        List each = value.list();
        if (each.size() == 4) return {each[0].real(), each[1].real(), each[2].real(), each[3].real()};
        Vec2 two = value.vec2();
        return {two.x, two.y, two.x, two.y};
    }
    Value toValue() const { return List{left, top, right, bottom}; }
    constexpr bool operator==(const Sides&) const = default;

    constexpr Vec2 start() const { return {left, top}; }
    constexpr Vec2 sum() const { return {left + right, top + bottom}; }
};

constexpr Rect within(const Rect& area, const Sides& sides) {
    return {area.position + sides.start(), (area.size - sides.sum()).max({})};
}
constexpr Rect around(const Rect& area, const Sides& sides) {
    return {area.position - sides.start(), area.size + sides.sum()};
}
