// The straight way of a blade through the mine, from wall to wall. The blade itself goes it step by step, its
// preview all at once, and both end in the same place. It meets what is solid for Tarrows, and nothing else.
//   double way = flight.velocity.length() * dt;
//   while (auto touch = flight.advance(way)) ...
#pragma once
#include "engine/physics/Collider.h"
#include <optional>

struct HighPrecisionCollision {
    struct Sweep {
        bool collided = false;
        Vec2 point, normal; // the latter is (0, 0) where it was inside from the beginning
        Collider* collider = nullptr;
        double distance = 0; // along the way, up to the touch
        Vec2 snap_position;  // on the way, at that distance
    };
    static constexpr uint32_t SOLID = layerBit(1);
    using Exceptions = std::vector<uint64_t>;

    // What is so wide to either side of its way meets.
    static Sweep sweep(double radius, Vec2 from, Vec2 to, uint32_t mask = SOLID,
                       const Exceptions& exclude = {});
    // Also what it has slipped into, past a corner: it never comes back to before `from`.
    static Sweep sweep_and_snap(double radius, Vec2 from, Vec2 to, uint32_t mask = SOLID,
                                const Exceptions& exclude = {});
};

struct BladeFlight {
    static constexpr double KUNAI_COLLISION_RADIUS = 1; // pixels
    static constexpr double KUNAI_MAX_DISTANCE = 400;   // from where it was thrown

    struct Touch {
        Vec2 place, normal;
        Weak<Collider> wall;
        bool glances = false; // and has flown on; else it sticks
    };
    Vec2 place, velocity;
    int bounces = 0;
    bool mayGlance = true;

    // Up to so many pixels on, or to the next touch; what is left of them stays.
    std::optional<Touch> advance(double& pixels);

private:
    bool glancesOff(Vec2 normal) const;
};
