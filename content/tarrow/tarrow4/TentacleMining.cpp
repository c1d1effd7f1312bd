// The part of an arm that hits rock as a fist.
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow4/Tentacle.h"
#include "engine/math/Bezier.h"
#include "engine/render/Particles.h"

namespace {
// Offsets are in pixels with y pointing down, so the shoulder sits above the middle of the body.
constexpr Vec2 SHOULDER_OFFSET{6, -6}; // of the right arm; mirrored for the left one
constexpr double TILE_RADIUS = 12;
constexpr double HIT_PENETRATION_MIN = 2, HIT_PENETRATION_MAX = 7, HIT_SPREAD = 12;
constexpr double HIT_ANTICIPATION_PERCENT = 0.2, HIT_ARRIVAL_PERCENT = 0.6;    // shares of a punch's time
constexpr double ATTACK_ANTICIPATION_PERCENT = 0.3, ATTACK_HOLD_PERCENT = 0.5; // shares of a blow's time
// The fist is drawn back this far before a hit.
constexpr double HIT_ANTICIPATION_DISTANCE = 5, LONG_ANTICIPATION_DISTANCE = 10;
constexpr double READY_STANCE_DURATION = 0.4;
constexpr double SPRING_STIFFNESS = 120, SPRING_DAMPING = 12;
constexpr int ARM_PIECES = 12;

// Both curves run from 0 to 1. This one starts fast and slows down: at half the time it has
// covered 0.75 of the way, where throwIn() has covered only 0.125.
double settleOut(double share) { return 1 - (1 - share) * (1 - share); }
double throwIn(double share) { return share * share * share; }
} // namespace

// A new target starts over: a blow in progress is cancelled and a landing that wasn't acknowledged
// yet is dropped. Passing the same target again changes nothing, so repeated calls don't disturb a
// running blow. An arm with a load refuses.
void Tentacle::setMiningMode(std::optional<Target> target) {
    if (isCarrying() || (isMining && target == miningTarget)) return;
    // Taken only on entering. A change of target keeps the present angle, from which
    // strikingCurve() places the wrist.
    if (!isMining) clawAngle = (claw - body()).angle();
    isMining = true;
    miningTarget = target;
    motion = Motion::Home;
    hasLanded = false;
    grip = Grip::None;
    held = nullptr;
}

void Tentacle::leaveMiningMode() {
    if (!isMining) return;
    isMining = hasLanded = false;
    miningTarget.reset();
    motion = Motion::Home;
    // The claw rests where it is until Tentacles::updateFollow() gives it another idle place.
    idleTarget = claw;
}

Vec2 Tentacle::shoulder() const { return body() + SHOULDER_OFFSET * Vec2(side, 1); }

// Needs a target, which the checks in startHit() and startMiningAttack() ensure. The point lies on
// the line from the body to the centre, short of it by TILE_RADIUS less the penetration: 2 ends 10
// pixels before the centre, 7 ends 5 before it, and 12 hits the centre itself. `aside` shifts the
// point across that line.
void Tentacle::aim(double penetration, double aside) {
    Vec2 way = body().directionTo(miningTarget->centre);
    strikePoint = miningTarget->centre - way * (TILE_RADIUS - penetration) - way.orthogonal() * aside;
    motionStart = claw;
    elapsed = 0;
    lookAtTarget();
}

// Turns the fist to its target, except just before the hit.
void Tentacle::lookAtTarget() {
    constexpr double ROTATION_DISTANCE_THRESHOLD = 3;
    // Close to the point, a tiny movement would swing the direction around, so the last angle is
    // kept.
    if (claw.distanceTo(strikePoint) > ROTATION_DISTANCE_THRESHOLD)
        strikeAngle = claw.angleToPoint(strikePoint);
}

// Refused during another punch, but it can replace a blow. That blow then doesn't land, because
// only strike() sets hasLanded.
void Tentacle::startHit(double time) {
    if (!canHit()) return;
    Random& dice = Program::current->random;
    motion = Motion::Punch;
    duration = time;
    if (miningTarget->isPoint) return aim(TILE_RADIUS, 0);
    double deep = dice.real(HIT_PENETRATION_MIN, HIT_PENETRATION_MAX);
    aim(deep, dice.real(-HIT_SPREAD / 2, HIT_SPREAD / 2));
}

// Can cut a punch short, but not another blow. Clearing hasLanded keeps an earlier landing from
// being reported for this one.
void Tentacle::startMiningAttack(double time) {
    if (!canStartMiningAttack()) return;
    Random& dice = Program::current->random;
    motion = Motion::Strike;
    duration = time;
    hasLanded = false;
    double deep = dice.real(HIT_PENETRATION_MIN, HIT_PENETRATION_MAX);
    aim(deep, dice.real(-HIT_SPREAD / 2, HIT_SPREAD / 2));
}

// ---- each step ----

void Tentacle::mine(double dt) {
    if (motion == Motion::Punch) return punch(dt);
    if (motion == Motion::Strike) return strike(dt);
    // After a punch the fist waits behind the shoulder, seen from the hit, for 0.4 seconds or for
    // the length of the punch if that is shorter.
    if (motion == Motion::Ready) {
        elapsed += dt;
        if (elapsed >= std::min(READY_STANCE_DURATION, duration)) motion = Motion::Home;
        lookAtTarget();
        Vec2 back = shoulder().directionTo(strikePoint) * HIT_ANTICIPATION_DISTANCE;
        return spring(shoulder() - back, SPRING_STIFFNESS, SPRING_DAMPING, dt);
    }
    if (miningTarget) strikeAngle = body().angleToPoint(miningTarget->centre);
    // `side` shifts the phase, so that a left and a right fist don't sway in step.
    double time = double(Program::current->milliseconds()) * 0.002;
    Vec2 sway(std::sin(time + side), std::cos(0.7 * time + side));
    spring(shoulder() + sway * 2, SPRING_STIFFNESS, SPRING_DAMPING, dt);
}

// In a punch of 0.5 seconds the fist draws back 5 pixels until 0.1, reaches the point at 0.3 and
// stays there until 0.5.
void Tentacle::punch(double dt) {
    elapsed += dt;
    Vec2 back = motionStart - motionStart.directionTo(strikePoint) * HIT_ANTICIPATION_DISTANCE;
    double share = elapsed / duration;
    if (share <= HIT_ANTICIPATION_PERCENT)
        moveClaw(motionStart.lerp(back, settleOut(share / HIT_ANTICIPATION_PERCENT)), dt);
    else if (share <= HIT_ARRIVAL_PERCENT)
        moveClaw(back.lerp(strikePoint,
                           throwIn(inverseLerp(HIT_ANTICIPATION_PERCENT, HIT_ARRIVAL_PERCENT, share))),
                 dt);
    else
        moveClaw(strikePoint, dt);
    lookAtTarget();
    if (share < 1) return;
    motion = Motion::Ready;
    elapsed = 0;
}

// The shoulder is read anew at each step, so the swing moves along with the body while strikePoint
// stays where aim() put it. In a blow of one second the fist draws back until 0.3, hovers until
// 0.8 and is thrown in the last 0.2.
void Tentacle::strike(double dt) {
    elapsed += dt;
    Vec2 way = shoulder().directionTo(strikePoint);
    bool isNearSide = (shoulder() - body()).dot(way) > 0;
    Vec2 back = shoulder() - way * (isNearSide ? LONG_ANTICIPATION_DISTANCE : HIT_ANTICIPATION_DISTANCE);
    constexpr double THROW_START_SHARE = ATTACK_ANTICIPATION_PERCENT + ATTACK_HOLD_PERCENT;
    // Capped, because throwIn() grows beyond 1 and a late step would carry the fist past
    // strikePoint.
    double share = std::min(elapsed / duration, 1.0);
    if (share < ATTACK_ANTICIPATION_PERCENT)
        moveClaw(motionStart.lerp(back, settleOut(share / ATTACK_ANTICIPATION_PERCENT)), dt);
    else if (share < THROW_START_SHARE)
        spring(back, SPRING_STIFFNESS, SPRING_DAMPING, dt);
    else
        moveClaw(back.lerp(strikePoint, throwIn(inverseLerp(THROW_START_SHARE, 1, share))), dt);
    lookAtTarget();
    if (share < 1) return;
    motion = Motion::Home;
    clawVelocity = {};
    hasLanded = true;
}

// ---- look ----

std::vector<Vec2> Tentacle::strikingCurve(Vec2 end) const {
    double length = end.length();
    Vec2 out = end.normalized(), way = miningTarget->centre - body();
    // `end` is relative to the body, where the curve starts. For a length of 50 the elbow lies 30
    // along the arm and 18 to the side, and the wrist 13.5 behind the fist.
    Vec2 elbow = end * 0.6 - out.orthogonal() * (side * 0.36 * length);
    bool isLevel = std::abs(way.x) > std::abs(way.y);
    // If the target is mostly level and on the arm's own side, the elbow hangs lower.
    if (isLevel && SHOULDER_OFFSET.x * side * way.x > 0) elbow.y += float(0.4 * length);
    Vec2 wrist = end - Vec2::fromAngle(clawAngle) * (0.27 * length);
    std::vector<Vec2> line;
    for (int i = 0; i <= ARM_PIECES; ++i)
        line.push_back(bezier({}, elbow, wrist, end, double(i) / ARM_PIECES));
    return line;
}

// Sets the trail behind the fist. `share` tells how far the digging has sped up; the trail is visible only
// near 1.
void Tentacle::setSpeedBuildup(double share) {
    // The power keeps the trail faint for long: 0.5 gives about 0.001 and 0.9 about 0.35.
    // Switching the emitter at 0.5 is therefore hardly noticeable.
    speedParticles->share = std::pow(share, 10);
    speedParticles->setEmitting(isMining && share > 0.5);
}
