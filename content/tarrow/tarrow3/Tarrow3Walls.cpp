// The part of the jumper that clings to walls, slides down, pulls itself over edges and kicks off. Sides are
// -1 for left and 1 for right.
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/physics/RayNode.h"

namespace {
constexpr double TOUCHING_DISTANCE = 1.5;
constexpr double WALL_SLIDE_SPEED = 35;
// Speeds of a slide while the player steers up or down, once `slidecontrol` is 1.
constexpr double WALL_SLIDE_SPEED_SLOW = 0, WALL_SLIDE_SPEED_FAST = 95;
// The speed with which a sliding jumper presses against the wall, and how quickly it reaches that.
constexpr double WALL_SLIDE_STICK_FORCE = 80, STICK_PUSH = 5 * WALL_SLIDE_STICK_FORCE;
constexpr double WALL_SLIDE_CORNER_CLIMB_DISTANCE = 9; // the jumper can climb over edges of this height
constexpr double WALL_SLIDE_CORNER_CLIMB_SPEED = 80, WALL_SLIDE_CORNER_CLIMB_DELAY = 0.1;
constexpr double WALL_SLIDE_BLOCK_TIME = 0.1;    // seconds after a slide until the next
constexpr double WALL_JUMP_INPUT_LOCKOUT = 0.12; // seconds; else a held key would steer back to the wall
constexpr double WALL_JUMP_LAUNCH_SPEED = 150, WALL_JUMP_LAUNCH_ANGLE = 55 * DEGREE;

bool isWall(const Hit& hit, int side) {
    constexpr double MOST_NORMAL_Y = 0.3, LEAST_NORMAL_X = 0.1;
    return std::abs(hit.normal.y) <= MOST_NORMAL_Y && hit.normal.x * side < -LEAST_NORMAL_X;
}
} // namespace

Hit Tarrow3::seenAside(int side) const { return (side < 0 ? rayLeft : rayRight)->castNow(); }
int Tarrow3::inputSide() const {
    double input = effectiveMoveInput().x;
    return std::abs(input) <= AIR_INPUT_DEADZONE ? 0 : input < 0 ? -1 : 1;
}

bool Tarrow3::isTouchingWall(int side) const {
    if (side == 0) return false;
    if (Stop stop = testMove({TOUCHING_DISTANCE * side, 0})) return isWall(stop, side);
    Hit seen = seenAside(side);
    return seen && isWall(seen, side);
}

bool Tarrow3::isAtWallCorner(int side) const {
    return isTouchingWall(side) && !testMove({TOUCHING_DISTANCE * side, 0},
                                             globalPosition() - Vec2(0, WALL_SLIDE_CORNER_CLIMB_DISTANCE));
}

// ---- sliding ----

bool Tarrow3::handleWallSlide(bool grounded, double dt) {
    wallSlideBlockTimer = std::max(0.0, wallSlideBlockTimer - dt);
    int side = wallSlideDirection(), wanted = inputSide();
    if (side != 0 && (grounded || wanted != side || !isTouchingWall(side))) {
        exitWallSlide();
        return false;
    }
    if (side == 0) {
        if (wallSlideBlockTimer > 0 || grounded || !isTouchingWall(wanted)) return false;
        enterWallSlide(side = wanted);
    }
    wallSlideActiveTimer += dt;
    startGrace();
    if (!applyCornerClimb(side, dt)) applyWallSlideMotion(side, dt);
    return true;
}

void Tarrow3::enterWallSlide(int side) {
    resetJumps();
    motion.gait = side < 0 ? Gait::SlideLeft : Gait::SlideRight;
    wallSlideActiveTimer = 0;
    cornerClimbActive = airIgnoreInputUntilRelease = false;
}

void Tarrow3::exitWallSlide() {
    if (wallSlideDirection() == 0) return;
    motion.gait = Gait::Air;
    wallSlideBlockTimer = WALL_SLIDE_BLOCK_TIME;
    startGrace();
}

double Tarrow3::slideLimit() const {
    double way = effectiveMoveInput().y;
    if (std::abs(way) <= AIR_INPUT_DEADZONE) return WALL_SLIDE_SPEED;
    return lerp(WALL_SLIDE_SPEED, way < 0 ? WALL_SLIDE_SPEED_SLOW : WALL_SLIDE_SPEED_FAST,
                setting(".tarrow3.slidecontrol"));
}

void Tarrow3::applyWallSlideMotion(int side, double dt) {
    Vec2 speed = velocity();
    double into = clamp(side * WALL_SLIDE_STICK_FORCE - speed.x, -STICK_PUSH * dt, STICK_PUSH * dt);
    double down = std::min(speed.y + GRAVITY * dt, slideLimit());
    setVelocity({speed.x + into, down});
    moveAndSlide(dt);
    if (!isTouchingWall(side)) exitWallSlide();
}

// True if the jumper holds on below an edge, or pulls itself over it.
bool Tarrow3::applyCornerClimb(int side, double dt) {
    bool isAtEdge = isAtWallCorner(side) && (cornerClimbActive || velocity().y >= 0);
    motion.gait = isAtEdge ? (side < 0 ? Gait::PullUpLeft : Gait::PullUpRight)
                           : (side < 0 ? Gait::SlideLeft : Gait::SlideRight);
    cornerClimbActive = isAtEdge && wallSlideActiveTimer >= WALL_SLIDE_CORNER_CLIMB_DELAY;
    if (!isAtEdge) return false;
    Vec2 over(side * WALL_SLIDE_STICK_FORCE, cornerClimbActive ? -WALL_SLIDE_CORNER_CLIMB_SPEED : 0);
    setVelocity(over);
    moveAndSlide(dt);
    if (!cornerClimbActive || isTouchingWall(side)) return true;
    exitWallSlide();
    setVelocity(over); // gives back the speed that the wall has taken away
    return true;
}

// ---- kicking off ----

// The side of the wall from which the jumper could jump off now: the one toward which it steers, else the one
// toward which it flies, else any.
int Tarrow3::predictWallJumpDirection() const {
    if (isGrounded()) return 0;
    double speed = velocity().x;
    int flies = std::abs(speed) <= AIR_INPUT_DEADZONE ? 0 : speed < 0 ? -1 : 1;
    for (int side : {inputSide(), flies, -1, 1})
        if (isTouchingWall(side)) return side;
    return 0;
}

void Tarrow3::performWallJump(int side) {
    exitWallSlide();
    wallSlideBlockTimer = WALL_SLIDE_BLOCK_TIME;
    airReleaseDecelActive = airIgnoreInputUntilRelease = lastAirHadInput = false;
    jumpCount = 1;
    leap(Leap::OffWall, Vec2(-side * std::cos(WALL_JUMP_LAUNCH_ANGLE), -std::sin(WALL_JUMP_LAUNCH_ANGLE)) *
                            WALL_JUMP_LAUNCH_SPEED);
    wallJumpInputLockTimer = WALL_JUMP_INPUT_LOCKOUT;
}
