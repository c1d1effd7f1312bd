/*
 * Tests convex shapes against each other by turning each pair into one outline, the Minkowski
 * difference, and asking where the point zero lies. Zero inside means overlap, and its distance to
 * the outline is the gap. A move of `a` becomes a ray from zero, so standing and moving tests
 * share the same outline. The radii of both shapes are added up and kept apart from the corners.
 */
#include "engine/physics/Convex.h"
#include <algorithm>

namespace {
constexpr double LEAST_OVERLAP = 0.001; // pixels; with less overlap two shapes only touch

// The Minkowski difference of b and a: it contains the point zero exactly if the two shapes overlap.
struct Outline {
    // The walk below adds one corner for each step, and each step uses up at least one side of a
    // shape, so two shapes with eight corners fill at most 16 places.
    Vec2 corners[2 * Convex::MOST_CORNERS];
    int count = 0;
    double radius;

    Outline(const Convex& a, const Convex& b, double skin = 0) : radius(double(a.radius) + b.radius + skin) {
        // With a single corner on one side, the outline is just the other shape, moved or turned
        // by half a circle. Neither changes the order of the corners.
        if (a.count == 1 || b.count == 1) {
            for (int i = 0; i < b.count; ++i)
                for (int k = 0; k < a.count; ++k) corners[count++] = b.corners[i] - a.corners[k];
            return;
        }
        // Walks around both shapes at once, and always takes the side with the smaller angle.
        auto lowest = [](const Convex& c, double sign) {
            int best = 0;
            for (int i = 1; i < c.count; ++i) {
                double dy = sign * (c.corners[i].y - c.corners[best].y);
                if (dy < 0 || (dy == 0 && sign * (c.corners[i].x - c.corners[best].x) < 0)) best = i;
            }
            return best;
        };
        // `a` is subtracted, so its walk starts at the opposite end: the corner with the greatest
        // y. Both walks then begin at sides that match in direction.
        int i = lowest(b, 1), k = lowest(a, -1), leftB = b.count, leftA = a.count;
        while (leftA > 0 || leftB > 0) {
            int nextB = (i + 1) % b.count, nextA = (k + 1) % a.count;
            corners[count++] = b.corners[i] - a.corners[k];
            double turn = (b.corners[nextB] - b.corners[i]).cross(a.corners[k] - a.corners[nextA]);
            // Parallel sides are taken together and become one longer side: two upright boxes give
            // 4 corners, not 8.
            bool alongB = leftA == 0 || (leftB > 0 && turn >= 0),
                 alongA = leftB == 0 || (leftA > 0 && turn <= 0);
            if (alongB) i = nextB, --leftB;
            if (alongA) k = nextA, --leftA;
        }
    }

    Vec2 corner(int i) const { return corners[i == count ? 0 : i]; }

    // Outside, the nearest point of the outline decides; inside, the side that is the shortest way
    // out. Two balls of radius 10 at x 0 and 15 give the single corner (15, 0) and radius 20: the
    // distance is 15 - 20 = -5, and the normal (-1, 0) pushes `a` to the left.
    Gap gap() const {
        double nearest = std::numeric_limits<double>::max(), deepest = -nearest;
        Vec2 foot, out;
        for (int i = 0; i < count; ++i) {
            Vec2 from = corners[i], side = corner(i + 1) - from;
            double length = side.lengthSquared();
            double share = length > 0 ? clamp(-from.dot(side) / length, 0, 1) : 0;
            Vec2 at = from + side * share;
            if (at.lengthSquared() < nearest) nearest = at.lengthSquared(), foot = at;
            // An outline of one or two corners has no inside, and a side without length has no
            // normal.
            if (count < 3 || length == 0) continue;
            Vec2 normal = side.orthogonal() / std::sqrt(length);
            if (double outside = -from.dot(normal); outside > deepest) deepest = outside, out = normal;
        }
        if (count > 2 && deepest <= 0) return {deepest - radius, out};
        double distance = std::sqrt(nearest);
        // If zero lies exactly on a point or line, the nearest point gives no direction. A line
        // then uses its perpendicular, and a point takes up, so that the normal is never zero.
        return {distance - radius, distance > 0 ? -foot / distance : count == 2 ? sideOf() : Vec2::UP};
    }
    Vec2 sideOf() const { return (corners[1] - corners[0]).normalized().orthogonal(); }

    // Finds where a point that moves from zero enters the outline. Zero must be outside.
    bool enter(Vec2 way, double& share, Vec2& normal) const {
        bool met = false;
        auto meet = [&](double at, Vec2 surface) {
            // Only an earlier hit replaces `share`, so the value passed in is also the limit of
            // the search.
            if (at < share) share = at, normal = surface, met = true;
        };
        for (int i = 0; i < count && count > 1; ++i) {
            Vec2 from = corners[i], side = corner(i + 1) - from;
            double length = side.lengthSquared();
            if (length == 0) continue;
            Vec2 surface = side.orthogonal() / std::sqrt(length);
            double approach = -way.dot(surface), distance = -from.dot(surface) - radius;
            // Leaves out sides that the way runs along or away from, and sides that zero is
            // already behind. A tiny overlap is let through and counts as a hit at 0.
            if (approach <= 0 || distance < -LEAST_OVERLAP) continue;
            double at = std::max(distance / approach, 0.0), along = (way * at - from).dot(side);
            // `side` isn't normalized, so its far end lies at its squared length.
            if (along >= 0 && along <= length) meet(at, surface);
        }
        // The rounded corners are circles. With a corner 50 ahead, radius 20 and a way of 100,
        // `toward` is 5000 and `inside` 4000000, so the hit is at (5000 - 2000) / 10000 = 0.3. A
        // way of zero is left out before the division, as `toward` is then 0.
        for (int i = 0; i < count && radius > 0; ++i) {
            double toward = way.dot(corners[i]), length = way.lengthSquared();
            double inside = toward * toward - length * (corners[i].lengthSquared() - radius * radius);
            if (toward <= 0 || inside < 0) continue;
            double at = std::max((toward - std::sqrt(inside)) / length, 0.0);
            meet(at, (way * at - corners[i]).normalized());
        }
        return met;
    }
};
} // namespace

Convex Convex::ball(Vec2 centre, double radius) {
    Convex made;
    made.corners[0] = centre;
    made.count = 1;
    made.radius = float(radius);
    return made;
}
Convex Convex::box(const Rect& r) {
    Convex made;
    Vec2 end = r.end();
    made.corners[0] = r.position, made.corners[1] = {end.x, r.position.y};
    made.corners[2] = end, made.corners[3] = {r.position.x, end.y};
    made.count = 4;
    return made;
}

Convex Convex::placed(const Transform& spot) const {
    Convex made;
    made.count = count;
    made.radius = radius;
    for (int i = 0; i < count; ++i) made.corners[i] = spot.toOuter(corners[i]);
    return made;
}

// Starts from corner 0, so the shape needs at least one corner.
Rect Convex::bounds() const {
    Vec2 least = corners[0], most = corners[0];
    for (int i = 1; i < count; ++i) least = least.min(corners[i]), most = most.max(corners[i]);
    return Rect::between(least, most).grown(radius);
}

Gap gapBetween(const Convex& a, const Convex& b) { return Outline(a, b).gap(); }

bool overlap(const Convex& a, const Convex& b) {
    if (a.count == 1 && b.count == 1) {
        // Balls need no outline. With radii of 10 and 10 the reach is 19.999, so centres 20 apart
        // only touch.
        double reach = double(a.radius) + b.radius - LEAST_OVERLAP;
        return a.corners[0].distanceSquaredTo(b.corners[0]) < reach * reach;
    }
    return Outline(a, b).gap().distance < -LEAST_OVERLAP;
}

Meeting meet(const Convex& a, Vec2 way, const Convex& b, double skin, double& share, Vec2& normal) {
    Outline outline(a, b, skin);
    // `enter` needs zero outside, so the start is tested first. With a skin, being nearer than the
    // skin is enough; without one, shapes that merely touch haven't begun to overlap. `share`
    // stays unchanged in this case.
    if (Gap start = outline.gap(); start.distance < (skin > 0 ? 0 : -LEAST_OVERLAP)) {
        normal = start.normal;
        return Meeting::Began;
    }
    return outline.enter(way, share, normal) ? Meeting::Came : Meeting::None;
}

Vec2 touchPoint(const Convex& a, const Convex& b, Vec2 normal) {
    constexpr double TOLERANCE_PIXELS = 0.05;
    Vec2 along = normal.orthogonal();
    // The part of each shape that faces the other: a corner or a whole side.
    auto face = [&](const Convex& c, double sign, double& height, double& from, double& to) {
        height = sign * c.corners[0].dot(normal);
        for (int i = 1; i < c.count; ++i) height = std::max(height, sign * c.corners[i].dot(normal));
        from = std::numeric_limits<double>::max(), to = -from;
        for (int i = 0; i < c.count; ++i) {
            // The tolerance lets a slightly tilted side still count as a whole side, not as one
            // corner.
            if (sign * c.corners[i].dot(normal) < height - TOLERANCE_PIXELS) continue;
            double at = c.corners[i].dot(along);
            from = std::min(from, at), to = std::max(to, at);
        }
    };
    double heightA, fromA, toA, heightB, fromB, toB;
    // The normal points to `a`, so the face of `a` is its lowest part along the normal and that of
    // `b` its highest.
    face(a, -1, heightA, fromA, toA);
    face(b, 1, heightB, fromB, toB);
    // The middle of the stretch that both faces share: 0 to 32 and 16 to 100 share 16 to 32, which
    // gives 24.
    double middle = (std::max(fromA, fromB) + std::min(toA, toB)) / 2;
    return normal * (heightB + b.radius) + along * middle;
}
