// The jumper's motion where it doesn't fall: in the rooms before a run, on the handle of a side driller, and
// on the chain of its hook.
#include "content/tarrow/Ridden.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Const.h"

namespace {
constexpr double CLIMB_SPEED = 120, RIDE_SPEED = 80; // pixels a second
// A jumper on a side driller stops a little below the Kolv.
constexpr double HIGHEST_RIDE_Y = 60;
} // namespace

void Tarrow3::handleLoadoutClimbing(double dt) {
    Vec2 way = moveDirectionInput;
    setVelocity(way.length() > AIR_INPUT_DEADZONE ? way.normalized() * CLIMB_SPEED : Vec2());
    motion.gait = Gait::Climb;
    moveAndSlide(dt);
}

// ---- on a side driller ----

void Tarrow3::enterDrillClimb(Node* driller) {
    rest();
    drillClimbActive = true;
    drillClimbRef = driller;
}

void Tarrow3::handleDrillClimb(double dt) {
    auto driller = as<Ridden>(drillClimbRef.get());
    bool holds = input().isHeld("ui_select", deviceId) || input().isHeld("tarrow3_pickup", deviceId);
    if (justPressedUp && driller) {
        justPressedUp = false;
        exitDrillClimb();
        return startJump();
    }
    if (!driller || !holds || !driller->carries(this)) return exitDrillClimb();

    double way = moveDirectionInput.y;
    motion.gait = Gait::Climb;
    setVelocity({0, std::abs(way) > AIR_INPUT_DEADZONE ? way * RIDE_SPEED : 0});
    setGlobalPosition({driller->shaftX(), globalPosition().y});
    moveAndSlide(dt);
    setGlobalPosition({driller->shaftX(), clamp(globalPosition().y, HIGHEST_RIDE_Y, driller->deepest())});
}

// Ends the ride. The jumper falls, and can't jump until it has touched something.
void Tarrow3::exitDrillClimb() {
    drillClimbActive = false;
    if (auto driller = as<Ridden>(drillClimbRef.get())) driller->letGo(this);
    drillClimbRef = nullptr;
    setVelocity({});
    motion.gait = Gait::Air, motion.leap = Leap::None;
    jumpCount = 0;
    firstJumpGraceTimer = 0;
}

// ---- its hook ----

void Tarrow3::throwHook() {
    bool isFree = canAct() && !externallyMoved && !loadoutClimbingMode && !drillClimbActive;
    if (!isPlayedHere() || !isFree || motion.hook != HookState::Idle || !isReady("rope")) return;
    Vec2 aim = getAimDirection("rope_snap");
    if (aim.length() <= 0.01) return;
    looks.applyFacingHint(aim.x);
    hook.launch(aim.normalized());
}

// Hangs the jumper on its hook in the air, so that it doesn't fall while its player is busy with a menu.
// This isn't needed if the game is paused.
void Tarrow3::autoHookHang() {
    if (!isPlayedHere() || !canAct() || GameWorld->paused || externallyMoved || loadoutClimbingMode ||
        drillClimbActive || motion.hook != HookState::Idle || isGrounded())
        return;
    hook.launch(Vec2::UP);
}

// After a teleport or a ride in a moving seat the jumper may be above the open shaft. It throws its hook
// there, or it would fall back into the mine.
void Tarrow3::enableEffects() {
    constexpr double DEEP_FALL_HEIGHT = 60;
    bool isHome = Level->getKolv(teamId) && globalPosition().y < Const::KOLV_SECONDARY_STATION_ENTRANCE_Y;
    if (isHome && !testMove({0, DEEP_FALL_HEIGHT})) autoHookHang();
}

// Releases the hook. While a panel has taken over the player's keys, the hook holds on, so that the jumper
// doesn't fall.
void Tarrow3::releaseHookInput() {
    if (isPlayedHere() && (hook.allowHookDetach || motion.hook == HookState::Idle)) hook.clearHook();
}

// ---- on the hook's chain ----

void Tarrow3::attachToChain() {
    exitWallSlide();
    motion.gait = Gait::Pulled;
}

void Tarrow3::detachFromChain() {
    airReleaseDecelActive = lastAirHadInput = false;
    if (!chainActive()) return;
    bool hung = motion.gait == Gait::Hanging;
    motion.gait = Gait::Air;
    resetJumps();
    if (hung) return;
    jumpCount = 1; // the pull counts as the jump from the ground
    firstJumpGraceTimer = 0;
}

bool Tarrow3::swingOnChain(double dt) {
    hook.fly(dt);
    if (externallyMoved) hook.clearHook();
    if (!chainActive()) return false;
    if (motion.gait == Gait::Hanging && std::exchange(justPressedUp, false) && attemptChainJump())
        return false;
    hook.updateChainMotion(dt);
    return true;
}

bool Tarrow3::attemptChainJump() {
    constexpr double LEAP_ANGLE = 30 * DEGREE;
    if (jumpCount >= setting(".tarrow3.maxjumps")) return false;
    bool right = motion.facesRight;
    hook.clearHook();
    startJump();
    double up = velocity().y * std::sin(LEAP_ANGLE), aside = std::abs(velocity().y) * std::cos(LEAP_ANGLE);
    setVelocity({right ? aside : -aside, up});
    return true;
}
