// The part of the jumper that runs, jumps and falls. Speeds are in pixels a second, forces in pixels a
// second squared.
#include "content/tarrow/tarrow3/Tarrow3.h"

namespace {
constexpr double MAX_SPEED = 500;
constexpr double MOVE_SPEED = 5800 * STEP, MOVE_SPEED_PER_BUFF = 105 * STEP, AIR_SHARE = 0.85;
constexpr double RESTING_SPEED = 0.01;
constexpr double FRICTION_GROUND = 0.95; // share of the speed that is left after each step
constexpr double FLOOR_PRESS_SPEED = 5;  // a little speed is left, so that the next step finds the floor
constexpr double OFF_FLOOR_JUMP_GRACE = 0.2;
// Factors for the speed of a fall in each step, while the player steers up or down and `aircontrol` is 1.
constexpr double AIR_FALL_SPEED_UP_MODIFIER = 0.88, AIR_FALL_SPEED_DOWN_MODIFIER = 1.6;
// Holding the key makes a jump higher. A short press counts as the shortest hold.
constexpr double MIN_HOLD_SECONDS = 0.06, MAX_HOLD_SECONDS = 0.2;

struct Push {
    double go, turn, stop;
};
constexpr Push ON_GROUND{600, 3600, 4000}, IN_AIR{1000, 1500, 1500};

// `impulse` is the speed upward. The others are factors for gravity: while the key is held, after it was
// released, and while the jumper falls.
struct Jump {
    double impulse, held, released, fall;
};
constexpr Jump JUMP_PROFILES[] = {{145, 0.45, 1, 1.45}, {155, 0.42, 1.05, 1.5}, {175, 0.38, 1.1, 1.55}};

int signOf(double value, double least) { return std::abs(value) <= least ? 0 : value < 0 ? -1 : 1; }
double toward(double from, double to, double most) { return from + clamp(to - from, -most, most); }

const Jump& jumpOf(Tarrow3::Leap leap) {
    using enum Tarrow3::Leap;
    return JUMP_PROFILES[leap == Second ? 1 : leap == Third || leap == Fourth ? 2 : 0];
}
} // namespace

void Tarrow3::tarrowMovement(double dt) {
    if (loadoutClimbingMode) return handleLoadoutClimbing(dt);
    if (drillClimbActive) return handleDrillClimb(dt);
    bool grounded = isGrounded(); // before this step's motion
    updateJumpState(grounded, dt);
    hook.updateHookCamera(dt);
    if (swingOnChain(dt)) return;
    if (externallyMoved) {
        // A press isn't forgotten while something else moves the jumper.
        bool pressed = justPressedUp;
        rest();
        justPressedUp = pressed;
        motion.gait = Gait::Held;
        return;
    }
    if (!handleWallSlide(grounded, dt)) falling(grounded, dt);
    checkGrounded();
    attemptJump();
    justPressedUp = false; // a press that couldn't become a jump is forgotten
}

// ---- up and down ----

void Tarrow3::startGrace() { firstJumpGraceTimer = OFF_FLOOR_JUMP_GRACE; }
void Tarrow3::resetJumps() {
    jumpCount = 0;
    jumpAscending = false;
    motion.leap = Leap::None;
    startGrace();
}

// Updates the number of jumps. For a moment after the jumper has walked off an edge, it can still jump as if
// from the ground.
void Tarrow3::updateJumpState(bool grounded, double dt) {
    if (jumpAscending) jumpHoldTimer += dt;
    if (grounded) return startGrace();
    if (firstJumpGraceTimer <= 0) return;
    firstJumpGraceTimer = std::max(0.0, firstJumpGraceTimer - dt);
    if (firstJumpGraceTimer == 0) jumpCount = std::max(jumpCount, 1);
}

void Tarrow3::falling(bool grounded, double dt) {
    Vec2 speed = velocity();
    double down = fallSpeed(speed.y, grounded, dt);
    setVelocity({runSpeed(speed.x, grounded, dt), down});
    moveAndSlide(dt);
    speed = velocity();
    setVelocity({clamp(speed.x, -MAX_SPEED, MAX_SPEED), clamp(speed.y, -MAX_FALL_SPEED, MAX_FALL_SPEED)});
}

double Tarrow3::fallSpeed(double speed, bool grounded, double dt) {
    const Jump& jump = jumpOf(motion.leap);
    jumpAscending = jumpAscending && speed < 0 &&
                    (jumpHoldTimer < MIN_HOLD_SECONDS || (pressingUp && jumpHoldTimer < MAX_HOLD_SECONDS));
    double pull = speed < 0 ? (jumpAscending ? jump.held : jump.released) : grounded ? 0 : jump.fall;
    speed += GRAVITY * pull * dt;

    int way = signOf(effectiveMoveInput().y, AIR_INPUT_DEADZONE);
    double lift = bonus(".tarrow.additionalupwardsspeed");
    if (lift > 0 && way < 0) return -(10 + 1.5 * lift);
    if (speed <= 0 || way == 0) return speed;
    return speed * lerp(1, way < 0 ? AIR_FALL_SPEED_UP_MODIFIER : AIR_FALL_SPEED_DOWN_MODIFIER,
                        setting(".tarrow3.aircontrol"));
}

// ---- to the sides ----

double Tarrow3::runSpeed(double speed, bool grounded, double dt) {
    double input = effectiveMoveInput().x;
    int way = signOf(input, AIR_INPUT_DEADZONE), flies = signOf(speed, RESTING_SPEED);
    const Push& push = grounded ? ON_GROUND : IN_AIR;
    double most = MOVE_SPEED + MOVE_SPEED_PER_BUFF * std::floor(bonus(".tarrow.speedbuff"));
    double goal = grounded ? way * most : input * most * AIR_SHARE;

    if (grounded)
        airIgnoreInputUntilRelease = airReleaseDecelActive = lastAirHadInput = false;
    else if (way != 0) { // a jumper that was thrown back flies on until the stick is released
        airReleaseDecelActive = false;
        airIgnoreInputUntilRelease |=
            way == lastAirInputDirection && way == lastAirVelocityDirection && flies == -way;
    } else
        airReleaseDecelActive |= lastAirHadInput;

    bool isFastEnough = flies == way && std::abs(speed) >= std::abs(goal);
    if (way != 0 && (grounded || (!airIgnoreInputUntilRelease && !isFastEnough))) {
        if (flies == -way) speed = toward(speed, 0, push.turn * dt);
        if (signOf(speed, RESTING_SPEED) != -way) speed = toward(speed, goal, push.go * dt);
    } else if (way == 0 && (grounded || airReleaseDecelActive))
        speed = toward(speed, 0, push.stop * dt);

    if (way == 0) airIgnoreInputUntilRelease = false;
    if (!grounded) lastAirHadInput = way != 0;
    lastAirInputDirection = way, lastAirVelocityDirection = flies;
    return speed;
}

// ---- floors ----

void Tarrow3::checkGrounded() {
    if (!isGrounded()) {
        if (motion.gait == Gait::Ground) motion.gait = Gait::Air, startGrace();
        return;
    }
    if (motion.gait != Gait::Ground) {
        exitWallSlide();
        motion.gait = Gait::Ground;
        resetJumps();
    }
    jumpAscending = false;
    Vec2 speed = velocity();
    setVelocity({speed.x * FRICTION_GROUND, std::min<double>(speed.y, FLOOR_PRESS_SPEED)});
}

// ---- jumps ----

void Tarrow3::attemptJump() {
    if (!justPressedUp) return;
    int side = wallSlideDirection() != 0 ? wallSlideDirection() : predictWallJumpDirection();
    if (side != 0) return performWallJump(side);
    if (jumpCount >= setting(".tarrow3.maxjumps")) return;
    bool grounded = isGrounded();
    if (jumpCount == 0 ? grounded || firstJumpGraceTimer > 0 : !grounded) startJump();
}

void Tarrow3::startJump() {
    static constexpr Leap LEAPS[] = {Leap::First, Leap::Second, Leap::Third, Leap::Fourth};
    Leap kind = LEAPS[std::min(jumpCount, 3)];
    ++jumpCount;
    double impulse = jumpOf(kind).impulse;
    if (jumpCount > 1) impulse *= 1 + setting(".tarrow3.jumpamplification") * jumpCount;
    leap(kind, {velocity().x, -impulse});
}

void Tarrow3::leap(Leap kind, Vec2 speed) {
    motion.gait = Gait::Air, motion.leap = kind;
    motion.leaps = uint8_t((motion.leaps + 1) % 4);
    setVelocity(speed);
    jumpAscending = true;
    jumpHoldTimer = firstJumpGraceTimer = 0;
}
