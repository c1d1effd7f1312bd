// A convex shape with up to eight corners, rounded by a radius: all our own collision tests use it. A ball is
// one corner with a radius, a capsule two. Box2D has such shapes, too, but doesn't tell how deep two of them
// overlap.
#pragma once
#include "engine/math/Transform.h"

struct Convex {
    static constexpr int MOST_CORNERS = 8;
    Vec2 corners[MOST_CORNERS]; // clockwise on the screen
    int count = 0;
    float radius = 0;

    static Convex ball(Vec2 centre, double radius);
    static Convex box(const Rect& rect);
    Convex placed(const Transform& spot) const; // turned and moved; `spot` must have no scale
    Rect bounds() const;
};

// The space between two shapes `a` and `b`.
struct Gap {
    double distance; // below 0 if they overlap
    Vec2 normal;     // direction from `b` to `a`
};
Gap gapBetween(const Convex& a, const Convex& b);
bool overlap(const Convex& a, const Convex& b); // false if they only touch

// Does `a` come nearer to `b` than `skin` on its `way`? `Came`: yes, before the given `share` of the way;
// `share` then tells when. `Began`: it was that near from the start. In both cases `normal` points from `b`
// to `a`.
enum class Meeting { None, Began, Came };
Meeting meet(const Convex& a, Vec2 way, const Convex& b, double skin, double& share, Vec2& normal);
// The point where `a` touches `b`; `normal` points from `b` to `a`.
Vec2 touchPoint(const Convex& a, const Convex& b, Vec2 normal);
