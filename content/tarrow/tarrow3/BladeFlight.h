// The path of a blade through the mine, straight from wall to wall. The blade follows it step by step, and
// its preview all at once. Only what is solid for Tarrows stops or deflects it.
//   double way = flight.velocity.length() * dt;
//   while (auto touch = flight.advance(way)) ...
#pragma once
#include "engine/physics/Collider.h"
#include <optional>

struct HighPrecisionCollision {
    struct Sweep {
        bool collided = false;
        Vec2 point, normal; // normal is (0, 0) if the start was already inside something solid
        Collider* collider = nullptr;
        double distance = 0; // pixels to the touch
        Vec2 snapPosition;   // where the middle of the body is at the touch
    };
    static constexpr uint32_t SOLID = layerBit(1);
    using Exceptions = std::vector<uint64_t>;

    // Finds what a body with this radius touches first on its way.
    static Sweep sweep(double radius, Vec2 from, Vec2 to, uint32_t mask = SOLID,
                       const Exceptions& exclude = {});
    // Like `sweep`, but also finds a wall that the body has slipped into past a corner.
    static Sweep sweepAndSnap(double radius, Vec2 from, Vec2 to, uint32_t mask = SOLID,
                              const Exceptions& exclude = {});
};

struct BladeFlight {
    static constexpr double KUNAI_COLLISION_RADIUS = 1; // pixels
    static constexpr double KUNAI_MAX_DISTANCE = 400;   // pixels from where the blade was thrown

    struct Touch {
        Vec2 place, normal;
        Weak<Collider> wall;
        bool glances = false; // true: it bounces off and flies on; false: it sticks
    };
    Vec2 place, velocity;
    int bounces = 0;
    bool mayGlance = true;

    // Moves the blade on by `pixels`, or to the next touch. Afterwards `pixels` holds the rest of the way.
    std::optional<Touch> advance(double& pixels);

private:
    bool glancesOff(Vec2 normal) const;
};
