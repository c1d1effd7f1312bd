// The jumper's present motion, which its player's peer sends to the others along with its position and speed.
#pragma once
#include "engine/math/Vec2.h"
#include <cstdint>

struct Tarrow3Motion {
    enum class Gait : uint8_t {
        Ground,
        Air,
        SlideLeft,
        SlideRight,
        PullUpLeft,
        PullUpRight,
        Climb,
        Held,   // moved by something else
        Pulled, // pulled by its chain
        Hanging // hangs on its chain
    };
    enum class Leap : uint8_t { None, First, Second, Third, Fourth, OffWall }; // the last jump in this flight
    enum class HookState : uint8_t { Idle, Traveling, Attached };

    Gait gait = Gait::Air;
    Leap leap = Leap::None;
    uint8_t leaps = 0; // changes with each jump, so that peers notice it: counts from 0 to 3 again and again
    // Only used while the jumper hangs on its chain: it looks to the side to which its player aims.
    bool facesRight = false;
    HookState hook = HookState::Idle;
    Vec2 hookPlace; // position in the world, if there is a hook

    bool isOnChain() const { return gait == Gait::Pulled || gait == Gait::Hanging; }
    int wallSlideDirection() const { // -1: left, 1: right, 0: no wall
        switch (gait) {
        case Gait::SlideLeft:
        case Gait::PullUpLeft: return -1;
        case Gait::SlideRight:
        case Gait::PullUpRight: return 1;
        default: return 0;
        }
    }
};
