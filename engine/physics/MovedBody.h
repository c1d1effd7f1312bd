// A body that code moves: players, platforms, heads of drills.
//   if (auto stop = moveAndStop(velocity() * dt)) setVelocity(velocity().slide(stop.normal));
#pragma once
#include "engine/physics/Body.h"
#include "engine/physics/Ray.h"
#include <span>

struct Stop : Hit { // what a move ran into; none if the way was free
    Vec2 travelled, rest;
    Vec2 end; // where the body is then, in the world
};

class MovedBody : public Body {
    NODE(MovedBody, Body)
public:
    Kind kind() const override { return Kind::Moved; }

    Vec2 velocity() const override { return speed; } // what code last wrote; it moves nothing by itself
    void setVelocity(Vec2 velocity) { speed = velocity; }

    // Goes until it would come closer than the margin to something solid of its mask.
    Stop moveAndStop(Vec2 way);
    // The same answer from here or from another place in the world, without moving.
    Stop testMove(Vec2 way) const;
    Stop testMove(Vec2 way, Vec2 from) const;
    double margin = 0.08;

    // ---- walking: moves by velocity and time, slides along what it meets, loses speed into it ----
    void moveAndSlide(double dt);
    bool isOnFloor() const { return floored; } // these hold until the next such move
    bool isOnWall() const { return walled; }
    bool isOnCeiling() const { return ceilinged; }
    std::span<const Hit> slideHits() const { return slides; }
    double floorAngle = 45 * DEGREE; // steepest ground that counts as floor
    double floorSnap = 0;            // follows ground that falls away by so much, unless it rises

private:
    Vec2 speed;
    std::vector<Hit> slides;
    bool floored = false, walled = false, ceilinged = false;
};
