// Rectangles: Rect in pixels, Recti in whole cells. Points on the left and top edges are inside, those on the
// right and bottom edges aren't, so that neighbouring tiles never share a point.
#pragma once
#include "engine/math/Vec2.h"

template <class V, class Number> struct RectOf {
    V position, size;

    constexpr RectOf() = default;
    constexpr RectOf(V position, V size) : position(position), size(size) {}
    constexpr RectOf(Number x, Number y, Number width, Number height) : position(x, y), size(width, height) {}
    static constexpr RectOf between(V a, V b) { return {a.min(b), a.max(b) - a.min(b)}; } // opposite corners
    constexpr bool operator==(const RectOf&) const = default;

    constexpr V end() const { return position + size; }
    constexpr V centre() const { return position + size / 2; }
    constexpr bool empty() const { return !(size.x > 0 && size.y > 0); }

    constexpr bool contains(V point) const {
        return point.x >= position.x && point.y >= position.y && point.x < end().x && point.y < end().y;
    }
    constexpr bool contains(const RectOf& o) const {
        return position == position.min(o.position) && end() == end().max(o.end());
    }
    constexpr bool intersects(const RectOf& o) const { return !intersection(o).empty(); }
    constexpr RectOf intersection(const RectOf& o) const { // empty if they don't overlap
        V from = position.max(o.position), to = end().min(o.end());
        return from.x < to.x && from.y < to.y ? RectOf(from, to - from) : RectOf();
    }

    constexpr RectOf moved(V by) const { return {position + by, size}; }
    // grown: larger on each side; merged: contains both rectangles; expanded: reaches to the point.
    constexpr RectOf grown(Number by) const { return {position - V(by, by), size + V(by, by) * 2}; }
    constexpr RectOf merged(const RectOf& o) const {
        return between(position.min(o.position), end().max(o.end()));
    }
    constexpr RectOf expanded(V point) const { return merged({point, V()}); }
};
using Rect = RectOf<Vec2, double>;
using Recti = RectOf<Vec2i, int>;
