// Areas with upright edges: Rect in pixels, Recti in whole cells. The left and top edges belong to it,
// the right and bottom ones to the neighbour, so that tiles side by side never share a point.
#pragma once
#include "engine/math/Vec2.h"

template <class V, class Number> struct RectOf {
    V position, size;

    constexpr RectOf() = default;
    constexpr RectOf(V position, V size) : position(position), size(size) {}
    constexpr RectOf(Number x, Number y, Number width, Number height) : position(x, y), size(width, height) {}
    static constexpr RectOf between(V a, V b) { return {a.min(b), a.max(b) - a.min(b)}; } // any two corners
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
    constexpr RectOf intersection(const RectOf& o) const { // no size at all where they do not meet
        V from = position.max(o.position), to = end().min(o.end());
        return from.x < to.x && from.y < to.y ? RectOf(from, to - from) : RectOf();
    }

    constexpr RectOf moved(V by) const { return {position + by, size}; }
    // By so much on each side, so far that it holds the other, so far that its edge reaches the point.
    constexpr RectOf grown(Number by) const { return {position - V(by, by), size + V(by, by) * 2}; }
    constexpr RectOf merged(const RectOf& o) const {
        return between(position.min(o.position), end().max(o.end()));
    }
    constexpr RectOf expanded(V point) const { return merged({point, V()}); }
};
using Rect = RectOf<Vec2, double>;
using Recti = RectOf<Vec2i, int>;
