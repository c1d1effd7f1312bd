// Where nothing pulls the climber down: the rooms before a run, and the handle of a side driller.
#include "content/tarrow/Ridden.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/input/Input.h"

namespace {
constexpr double CLIMB_SPEED = 120, RIDE_SPEED = 80; // pixels a second
constexpr double HIGHEST_RIDE = 60;                  // just below the hall
} // namespace

void Tarrow3::_handle_loadout_climbing(double dt) {
    Vec2 way = moveDirectionInput;
    setVelocity(way.length() > TOUCHED ? way.normalized() * CLIMB_SPEED : Vec2());
    motion.gait = Gait::Climb;
    moveAndSlide(dt);
}

// ---- on a side driller ----

void Tarrow3::_enter_drill_climb(Node* driller) {
    rest();
    drillClimbActive = true;
    _drill_climb_ref = driller;
}

void Tarrow3::_handle_drill_climb(double dt) {
    auto driller = as<Ridden>(_drill_climb_ref.get());
    bool holds = input().isHeld("ui_select", deviceId) || input().isHeld("tarrow3_pickup", deviceId);
    if (justPressedUp && driller) {
        justPressedUp = false;
        _exit_drill_climb();
        return _start_jump();
    }
    if (!driller || !holds || !driller->carries(this)) return _exit_drill_climb();

    double way = moveDirectionInput.y;
    motion.gait = Gait::Climb;
    setVelocity({0, std::abs(way) > TOUCHED ? way * RIDE_SPEED : 0});
    setGlobalPosition({driller->shaftX(), globalPosition().y});
    moveAndSlide(dt);
    setGlobalPosition({driller->shaftX(), clamp(globalPosition().y, HIGHEST_RIDE, driller->deepest())});
}

// It falls from where it was, and can't jump before it has touched something.
void Tarrow3::_exit_drill_climb() {
    drillClimbActive = false;
    if (auto driller = as<Ridden>(_drill_climb_ref.get())) driller->letGo(this);
    _drill_climb_ref = nullptr;
    setVelocity({});
    motion.gait = Gait::Air, motion.leap = Leap::None;
    jumpCount = 0;
    firstJumpGraceTimer = 0;
}
