// A body that game code moves: players, platforms, drill heads.
//   if (auto stop = moveAndStop(velocity() * dt)) setVelocity(velocity().slide(stop.normal));
#pragma once
#include "engine/physics/Body.h"
#include "engine/physics/Ray.h"
#include <span>

struct Stop : Hit { // what stopped a move; false if the way was free
    Vec2 travelled, rest;
    Vec2 end; // the body's place after the move, in the world
};

class MovedBody : public Body {
    NODE(MovedBody, Body)
public:
    Kind kind() const override { return Kind::Moved; }

    // The velocity that was set; only moveAndSlide moves by it.
    Vec2 velocity() const override { return speed; }
    void setVelocity(Vec2 velocity) { speed = velocity; }

    // Moves by `way`, or until a solid body on the layers of its mask is `margin` pixels away.
    Stop moveAndStop(Vec2 way);
    // Gives the answer of moveAndStop without moving, from here or from another place in the world.
    Stop testMove(Vec2 way) const;
    Stop testMove(Vec2 way, Vec2 from) const;
    double margin = 0.08;

    // ---- walking: the body moves by its velocity and slides along obstacles, losing speed toward them ----
    void moveAndSlide(double dt);
    // What the last moveAndSlide has touched.
    bool isOnFloor() const { return floored; }
    bool isOnWall() const { return walled; }
    bool isOnCeiling() const { return ceilinged; }
    std::span<const Hit> slideHits() const { return slides; }
    double floorAngle = 45 * DEGREE; // steepest ground that counts as floor
    double floorSnap = 0;            // pixels by which it follows ground that drops, unless it moves up

private:
    Vec2 speed;
    std::vector<Hit> slides;
    bool floored = false, walled = false, ceilinged = false;
};
