/*
 * Finds bodies and areas along a ray or inside a ball, and hands the steps of the simulation on to
 * the Space. A search first refreshes the Space, so that pending changes count, then goes through
 * the tile grids and after them through the index. Ray::meets filters the candidates of both by
 * mask, kind and exceptions.
 */
#include "engine/physics/Physics.h"
#include "engine/physics/Area.h"
#include "engine/physics/Space.h"
#include "engine/physics/TileGrid.h"
#include <algorithm>

Physics::Physics() : inner(std::make_unique<Space>(*this)) {}
Physics::~Physics() = default;

bool Physics::setByNumber(int number, const Value& value) {
    switch (number) {
    case 1: gravityStrength = value.real(); return true;
    case 2: gravityDirection = value.as<Vec2>(); return true;
    case 3: linearDamping = value.real(); return true;
    case 4: angularDamping = value.real(); return true;
    }
    return false;
}

void Physics::beforeStep(double) { inner->castRays(); }
void Physics::solve(double dt) { inner->step(dt); }

// ---- searches ----

bool Ray::meets(const Collider& other) const {
    if (!(mask & other.layers()) || !(other.kind() == Collider::Kind::Area ? areas : bodies)) return false;
    return except.empty() || std::ranges::find(except, other.id()) == except.end();
}

Hit Physics::cast(const Ray& ray) {
    inner->refresh();
    Vec2 way = ray.to - ray.from;
    // Both the grids and the index narrow this one result, so a collider found later replaces a
    // tile only if it is met earlier on the way.
    Hit nearest{.point = ray.to};
    if (!ray.from.isFinite() || !ray.to.isFinite()) return nearest;

    Convex ball = Convex::ball(ray.from, ray.radius);
    auto test = [&](Collider& other, const Convex& form) {
        double share = nearest.share;
        Vec2 normal;
        Meeting meeting = meet(ball, way, form, 0, share, normal);
        // The ball's centre stops at `way * share`; the touched point lies one radius further,
        // against the normal. With radius 4, a way from x = 0 to 100 and a wall at x = 54, the
        // share is 0.5 and the point 50 + 4 = 54.
        if (meeting == Meeting::Came)
            nearest = {&other, ray.from + way * share - normal * ray.radius, normal, share};
        else if (meeting == Meeting::Began && ray.fromInside)
            nearest = {&other, ray.from, {}, 0};
    };
    auto testAll = [&](Presence& p) {
        if (ray.meets(p.node))
            for (auto& piece : p.pieces) test(p.node, piece.placed);
        return nearest.share;
    };
    Rect swept = Rect::between(ray.from, ray.to).grown(ray.radius);
    for (TileGrid* grid : inner->grids)
        if (ray.radius == 0 && way != Vec2())
            grid->cast(ray, nearest);
        else
            grid->within(swept, [&](TileBody& tile, const Convex& square) {
                if (ray.meets(tile)) test(tile, square);
            });
    // A ball, or a ray without length, is tested against what lies in the swept rectangle instead
    // of along a line.
    if (ray.radius == 0 && way != Vec2())
        inner->index.along(ray.from, ray.to, ray.mask, nearest.share, testAll);
    else
        inner->index.within(swept, ray.mask, testAll);
    return nearest;
}

std::vector<Collider*> Physics::overlapping(const Ray& ball, size_t most) {
    inner->refresh();
    std::vector<Collider*> found;
    Convex form = Convex::ball(ball.from, ball.radius);
    Rect box = form.bounds();
    auto note = [&](Collider& other, const Convex& its) {
        if (found.size() >= most || !ball.meets(other) || !overlap(form, its)) return false;
        found.push_back(&other);
        return true;
    };
    for (TileGrid* grid : inner->grids)
        grid->within(box, [&](TileBody& tile, const Convex& square) { note(tile, square); });
    inner->index.within(box, ball.mask, [&](Presence& p) {
        // One overlapping piece is enough; going on would list the same collider again.
        for (auto& piece : p.pieces)
            if (note(p.node, piece.placed)) break;
    });
    return found;
}
