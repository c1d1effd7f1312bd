// The one form that all questions come down to: a few corners around which nothing bends inward, rounded
// by a radius. A point has one corner, a ball too, a capsule two.
#pragma once
#include "engine/math/Transform.h"

struct Convex {
    static constexpr int MOST = 8;
    Vec2 corners[MOST]; // in the order of positive angles
    int count = 0;
    float radius = 0;

    static Convex ball(Vec2 centre, double radius);
    static Convex box(const Rect& rect);
    Convex placed(const Transform& spot) const; // turned and moved; a scale is not meant for it
    Rect bounds() const;
};

struct Gap {
    double distance; // below 0 by how much they overlap
    Vec2 normal;     // from b to a
};
Gap gapBetween(const Convex& a, const Convex& b);
bool overlap(const Convex& a, const Convex& b); // a shared edge is none

// Moves `a` by `way`. It may come nearer to `b` than `skin` before this share of the way, which is then less;
// or it was that near from the start, and the normal says on which side.
enum class Meeting { None, Began, Came };
Meeting meet(const Convex& a, Vec2 way, const Convex& b, double skin, double& share, Vec2& normal);
// Where the two touch when `a` has come up to `b` against that normal.
Vec2 touchPoint(const Convex& a, const Convex& b, Vec2 normal);
