/*
 * Moves a body by game code and stops it at obstacles. `testMove` does the work without moving the
 * node: it pushes the body clear, finds the first hit on the way and reports where the body would
 * end. `moveAndStop` puts the node there. `moveAndSlide` repeats that along each surface it meets,
 * and at last looks for a floor below.
 */
#include "engine/physics/MovedBody.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Space.h"
#include <algorithm>

namespace {
constexpr double LEAST_SLOPE_OF_A_HIT = 0.001; // a flatter move along a surface doesn't hit it
constexpr double LEAST_SPEED_ON_SLOPES = 1;    // pixels a second; slower bodies stand still
constexpr int MOST_PUSHES = 4, MOST_SLIDES = 4;

struct Obstacle {
    Body* body;
    Convex form;
};
} // namespace

REGISTER(MovedBody, c) {
    c.field("margin", &MovedBody::margin)
        .field("floorAngle", &MovedBody::floorAngle)
        .field("floorSnap", &MovedBody::floorSnap);
}

Stop MovedBody::testMove(Vec2 way) const { return testMove(way, globalPosition()); }

Stop MovedBody::testMove(Vec2 way, Vec2 from) const {
    Stop stop;
    stop.travelled = way, stop.end = from + way;
    // A way that isn't finite would spoil the position, so the body stays where it is.
    if (!stop.end.isFinite()) return {.end = from};
    if (!present()) return stop;
    Space& space = present()->space;
    space.refresh();

    // First push the body out of rock, and away from anything nearer than the margin.
    for (TileGrid* grid : space.grids) from += grid->wayOut(from, mask());

    std::vector<Convex> own;
    // The pieces are stored at the body's present place. This offset moves them to `from`, which
    // may be elsewhere.
    Transform there({1, 0}, {0, 1}, from - present()->spot.position);
    Rect box = present()->box.moved(there.position);
    for (auto& piece : present()->pieces) own.push_back(piece.placed.placed(there));
    std::vector<Obstacle> obstacles;
    space.obstacles(box.merged(box.moved(way)).grown(2 * margin), *this,
                    [&](Body& body, const Convex& form) { obstacles.push_back({&body, form}); });

    // Each round resolves only the worst gap, as one push may change the others. With a margin of
    // 1, a gap of 0.3 is pushed by 0.7, while 0.95 is left alone, so that a resting body doesn't
    // tremble. The push counts in `end` but not in `travelled`.
    for (int push = 0; push < MOST_PUSHES; ++push) {
        Gap worst{margin * 0.9, {}};
        for (auto& obstacle : obstacles)
            for (auto& piece : own)
                if (Gap gap = gapBetween(piece, obstacle.form); gap.distance < worst.distance) worst = gap;
        if (worst.normal == Vec2()) break;
        Transform by({1, 0}, {0, 1}, worst.normal * (margin - worst.distance));
        for (auto& piece : own) piece = piece.placed(by);
        from += by.position;
    }

    // Stop at half the margin, then move back to the full margin: otherwise the body would get stuck at the
    // edges between the tiles of a floor.
    double share = 1;
    const Obstacle* met = nullptr;
    const Convex* with = nullptr;
    // `share` shrinks with each hit, so the earliest one remains. `met` and `with` point into the
    // two vectors, which mustn't grow any more.
    for (auto& obstacle : obstacles)
        for (auto& piece : own) {
            Vec2 normal;
            Meeting meeting = meet(piece, way, obstacle.form, margin / 2, share, normal);
            if (meeting == Meeting::None) continue;
            if (meeting == Meeting::Began) {
                // A body that is already close is stopped only by a way that leads into the
                // surface; it can move along it or away.
                if (share <= 0 || way.dot(normal) >= -LEAST_SLOPE_OF_A_HIT * way.length()) continue;
                share = 0;
            }
            met = &obstacle, with = &piece, stop.normal = normal;
        }
    if (met) {
        // `into` is how far the whole way leads toward the surface. With a margin of 1, a straight
        // way of 10 and a hit at 0.6, the step back is 0.5 / 10, so the share is 0.55.
        double into = -way.dot(stop.normal);
        stop.share = into > 0 ? std::max(share - margin / 2 / into, 0.0) : share;
        stop.object = met->body;
        Transform last({1, 0}, {0, 1}, way * stop.share);
        stop.point = touchPoint(with->placed(last), met->form, stop.normal);
    }
    stop.travelled = way * stop.share;
    stop.rest = way - stop.travelled;
    stop.end = from + stop.travelled;
    return stop;
}

Stop MovedBody::moveAndStop(Vec2 way) {
    Stop stop = testMove(way);
    setGlobalPosition(stop.end);
    return stop;
}

// ---- walking ----

void MovedBody::moveAndSlide(double dt) {
    bool stood = floored;
    floored = walled = ceilinged = false;
    slides.clear();
    // The extra 0.01 radians keeps a slope of exactly `floorAngle` a floor despite rounding.
    auto isFloor = [&](Vec2 normal) { return normal.dot(Vec2::UP) >= std::cos(floorAngle + 0.01); };

    Vec2 way = speed * dt;
    for (int slide = 0; slide < MOST_SLIDES && way != Vec2(); ++slide) {
        Stop stop = moveAndStop(way);
        if (!stop) break;
        slides.push_back(stop);
        bool floor = isFloor(stop.normal), ceiling = isFloor(-stop.normal);
        (floor ? floored : ceiling ? ceilinged : walled) = true;
        // Without this, a standing body would creep down slopes, as the rest of its fall turns
        // into a slide.
        if (floor && std::fabs(speed.x) < LEAST_SPEED_ON_SLOPES) {
            speed = {};
            break;
        }
        if (speed.dot(stop.normal) < 0) speed = speed.slide(stop.normal);
        // A way of (10, 5) that meets flat ground after 0.4 leaves (6, 3), of which (6, 0) is
        // still to go.
        way = stop.rest.slide(stop.normal);
    }

    // A body that stood on the floor and doesn't rise keeps standing there.
    if (floored || !stood || speed.y < 0) return;
    Stop ground = testMove(Vec2::DOWN * (floorSnap + margin));
    if (!ground || !isFloor(ground.normal)) return;
    floored = true;
    slides.push_back(ground);
    // Without a snap distance the floor still counts if it is within the margin, but the body
    // isn't pulled down to it.
    if (floorSnap > 0) setGlobalPosition(ground.end);
}
