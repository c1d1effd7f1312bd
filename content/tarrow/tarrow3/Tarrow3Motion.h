// What the climber does at the moment: all that other peers need, to show it as its player's peer has it.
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
        Held,
        Pulled, // by its chain
        Hanging // from it
    };
    enum class Leap : uint8_t { None, First, Second, Third, Fourth, OffWall }; // the last one in this flight
    enum class HookState : uint8_t { Idle, Traveling, Attached };

    Gait gait = Gait::Air;
    Leap leap = Leap::None;
    uint8_t leaps = 0;       // how many it has made, from 0 to 3 and round again
    bool facesRight = false; // as it hangs: the others don't know its aim
    HookState hook = HookState::Idle;
    Vec2 hookPlace; // in the world, while there is one

    bool isOnChain() const { return gait == Gait::Pulled || gait == Gait::Hanging; }
    int wallSlideDirection() const { // -1 left, 1 right, 0: it clings to none
        switch (gait) {
        case Gait::SlideLeft:
        case Gait::PullUpLeft: return -1;
        case Gait::SlideRight:
        case Gait::PullUpRight: return 1;
        default: return 0;
        }
    }
};
