/*
 * Moves one arm of a Tarrow and draws it. In each step physicsStep() picks one behaviour for the
 * claw, in a fixed order: carrying, digging, travelling to a hold, staying planted, or hanging
 * free on a spring. attachTo() only sets up a journey, which travel() completes over the next
 * steps and reports through attached(). frame() draws the claw between its last two positions, so
 * a step has to store the old one before it moves anything.
 */
#include "content/tarrow/tarrow4/Tentacle.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "engine/math/Bezier.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"

REGISTER(Tentacle, c) { c.field("attachment_cooldown", &Tentacle::attachmentCooldown); }

namespace {
using Settings = Tarrow4GameplaySettings;
constexpr double LONGEST_TRAVEL_FACTOR = 1.2; // times an arm's reach; farther holds are given up
constexpr double LEAST_SPEED_SHARE = 0.5;     // a claw never gets slower than this share of its speed
constexpr double FREE_CLAW_DISTANCE = 40;     // a free claw stays this near to the body
constexpr double VIEW_CURVE_MIN = 25, VIEW_CURVE_MAX = 35, LONG_ARM_LENGTH = 60,
                 STRAIGHT_FACTOR = 0.8; // share of its bend that a stretched arm loses
} // namespace

void Tentacle::onBuilt() {
    clawSprite = child<AnimatedSprite>("Claw");
    arm = child<Line>("Arm");
    hitParticles = clawSprite->child<Particles>("HitParticles");
    speedParticles = clawSprite->child<Particles>("Static");
    viewCurveBase = Program::current->random.real(VIEW_CURVE_MIN, VIEW_CURVE_MAX);
}
void Tentacle::onReady() {
    tarrow = ancestor<Tarrow>();
    // All positions start at the body, so the first step sees no sudden movement.
    claw = clawBefore = idleTarget = bodyBefore = body();
}
void Tentacle::setTexture(const Shared<Texture>& texture) { arm->texture = texture; }
Vec2 Tentacle::body() const { return tarrow->globalPosition(); }

// ---- holding on ----

void Tentacle::attachTo(Node* target, Vec2 point, Vec2 from, Vec2 normal) {
    grip = Grip::Travelling;
    held = target;
    attachmentPoint = point;
    attachedNormal = normal;
    // A teleport may have left the claw far behind.
    arcStart = body() + (from - body()).limitLength(LONGEST_TRAVEL_FACTOR * Tentacles::REACH);
    arcProgress = 0;
    viewCurveBase = Program::current->random.real(VIEW_CURVE_MIN, VIEW_CURVE_MAX);
}

void Tentacle::detach() {
    grip = Grip::None;
    // Grip and held are already cleared when detached() runs; the exchange still hands over the
    // old object.
    detached(claw, std::exchange(held, {}).get());
}

void Tentacle::physicsStep(double dt) {
    clawBefore = claw;
    Vec2 moved = body() - std::exchange(bodyBefore, body());
    cooldownTimer = std::max(0.0, cooldownTimer - dt);
    // If the held object is gone, the grip ends without a call of detached().
    if (grip == Grip::Planted && held.gone()) grip = Grip::None;
    std::erase_if(carriedResources, [](auto& each) { return !each; });
    if (isCarrying()) return carry(dt);
    isGrabbing = false;
    if (isMining) return mine(dt);
    if (grip == Grip::Travelling) return travel(dt);
    if (grip == Grip::Planted) return moveClaw(attachmentPoint, dt);
    claw += moved; // a free claw moves along with the body
    idle(dt);
}

void Tentacle::moveClaw(Vec2 to, double dt) {
    // The speed is derived from the movement, so that a claw which is set free later swings on
    // with it, and draw() can recognize a fast fist.
    clawVelocity = (to - claw) / dt;
    claw = to;
}

// Moves the claw to its goal in an arc that bends toward the body.
void Tentacle::travel(double dt) {
    // The body may have moved on since the journey began, so the distance is checked in each step.
    // A hold that is given up leads to neither attached() nor detached().
    if (body().distanceTo(attachmentPoint) > LONGEST_TRAVEL_FACTOR * Tentacles::REACH) {
        grip = Grip::None;
        held = nullptr;
        clawVelocity = {};
        return idle(dt);
    }
    Vec2 way = attachmentPoint - arcStart;
    // A tarrowMoveSpeed of 100 gives the claw 800; from 150 on, the limit of 1200 applies.
    double speed = std::min(Settings::TENTACLE_MOVE_SPEED_SCALE * parentTentacles->tarrowMoveSpeed,
                            Settings::TENTACLE_MOVE_SPEED_MAX);
    if (auto& curve = parentTentacles->speedCurve)
        speed *= std::max(curve->at(arcProgress), LEAST_SPEED_SHARE);
    // Progress is a share of the way: 80 pixels at a speed of 800 take 0.1 seconds. The floor of
    // 0.01 seconds prevents a division by zero when the claw is already at its goal.
    arcProgress += dt / std::max(way.length() / speed, 0.01);
    if (arcProgress >= 1) {
        grip = Grip::Planted;
        // The last step may overshoot a progress of 1, so the claw is set to the exact point.
        claw = attachmentPoint;
        clawVelocity = {};
        cooldownTimer = attachmentCooldown;
        return attached(attachmentPoint, held);
    }
    constexpr double ARC_HEIGHT = 7;
    Vec2 straight = arcStart + way * arcProgress, aside = body() - straight;
    // The cross product with a unit vector is the body's distance from the line of travel. The arc
    // is two thirds of that high, so 30 pixels give 20 at the middle. The sine is zero at both
    // ends, so the arc starts and ends on the line.
    double bow = way == Vec2() ? ARC_HEIGHT : std::abs(way.normalized().cross(body() - arcStart)) * 2 / 3;
    Vec2 toBody = aside == Vec2() ? Vec2::UP : aside.normalized();
    moveClaw(straight + toBody * (bow * std::sin(PI * arcProgress)), dt);
}

void Tentacle::spring(Vec2 to, double stiffness, double damping, double dt) {
    // The claw moves with the speed that was just updated, which keeps the spring steadier than
    // the reverse order. With the 60 and 8 from idle(), the damping is below 2 * sqrt(60), about
    // 15.5, so the claw swings a little past its goal before it rests.
    clawVelocity += ((to - claw) * stiffness - clawVelocity * damping) * dt;
    claw += clawVelocity * dt;
}

void Tentacle::idle(double dt) {
    spring(idleTarget, 60, 8, dt);
    Vec2 out = claw - body();
    if (out.length() <= FREE_CLAW_DISTANCE) return;
    Vec2 way = out.normalized();
    claw = body() + way * FREE_CLAW_DISTANCE;
    // Only the outward part of the speed is removed; movement inward or along the circle stays.
    clawVelocity -= way * std::max(0.0, clawVelocity.dot(way));
}

// ---- look ----

// Draws the arm and its claw between their positions in two physics steps.
void Tentacle::frame(double dt) {
    if (!isVisibleInTree()) return;
    double share = Program::current->shareOfStep();
    draw(shownGlobalTransform(share).toInner(clawBefore.lerp(claw, share)), dt);
}

// Draws the arm from the shoulder, which is its origin.
void Tentacle::draw(Vec2 end, double dt) {
    constexpr double SHORTEST_BENT_ARM = 2, ROTATION_SPEED = 15, MINING_ROPE_SAG = 12, SAG_WITH_LOAD = 18;
    bool holds = isGrounded() && !isCarrying() && !isMining;
    std::vector<Vec2>& line = arm->points;
    if (end.length() < SHORTEST_BENT_ARM) {
        // Even the shortest arm gets two points, since the angle of the claw is taken from line[0]
        // and line[1].
        line = {Vec2(), end};
        currentBendVec = {};
    } else
        line = isCarrying()   ? hangingCurve(end, SAG_WITH_LOAD)
               : !isMining    ? holdingCurve(end, dt)
               : miningTarget ? strikingCurve(end)
                              : hangingCurve(end, MINING_ROPE_SAG);
    // The curves run from the shoulder to the claw. Reversed, their first two points give the
    // direction of the arm's last piece.
    std::ranges::reverse(line);

    Vec2 tip = line[0] - line[1];
    double wanted = isMining && !isCarrying() && miningTarget ? strikeAngle : tip.angle();
    clawAngle = lerpAngle(clawAngle, wanted, atRate(ROTATION_SPEED, dt));
    clawSprite->setPosition(end);
    clawSprite->setRotation(clawAngle);
    clawSprite->setDrawOrder(isMining ? 1 : 0); // a fist is drawn in front of the body
    clawSprite->play(holds || isCarrying() ? "attached" : isMining ? "fist" : "open");
    constexpr double STRIKING_SPEED = 400; // of a fist that is about to hit
    bool isThrown = isMining && !isCarrying() && clawVelocity.length() > STRIKING_SPEED;
    hitParticles->setEmitting(isThrown || holds);
}

// The curve of the arm: an S while it holds on, a loose arc while it is free.
std::vector<Vec2> Tentacle::holdingCurve(Vec2 end, double dt) {
    constexpr int PIECES = 20;
    double stretch = std::min(end.length() / LONG_ARM_LENGTH, 1.0);
    // At a length of 30 the bend is 0.5 * 0.6 = 0.3 of viewCurveBase, and from 60 on it is 0.2, so
    // a stretched arm looks straighter.
    double strength = viewCurveBase * stretch * (1 - STRAIGHT_FACTOR * stretch);
    Vec2 bend = Vec2::DOWN;
    if (isAttached()) {
        bend = -end.normalized().orthogonal();
        // Of the two sides of the arm, the bend takes the one that attachedNormal points to.
        if (bend.dot(attachedNormal) < 0) bend = -bend;
    }
    currentBendVec = currentBendVec.lerp(bend * strength, atRate(5, dt));
    currentSFactor = lerp(currentSFactor, isAttached() ? -1 : 1, atRate(5, dt));
    // At s = -1 the three factors below are -0.8, 0 and 0.8, on opposite sides of the arm, which
    // makes the S. At s = 1 they are 0.5, 1 and 0.5, all on one side.
    double s = currentSFactor;
    Vec2 near = end * 0.25 + currentBendVec * (-0.15 + 0.65 * s);
    Vec2 middle = end * 0.5 + currentBendVec * (0.5 + 0.5 * s);
    Vec2 far = end * 0.75 + currentBendVec * (0.65 - 0.15 * s);
    std::vector<Vec2> line;
    for (int i = 0; i <= PIECES; ++i) line.push_back(bezier({}, near, middle, far, end, double(i) / PIECES));
    return line;
}

std::vector<Vec2> Tentacle::hangingCurve(Vec2 end, double sag) const {
    constexpr int PIECES = 10;
    // A longer arm hangs lower: a sag of 18 puts this control point 9 pixels down at a length of
    // 30, and 18 at 60.
    Vec2 low = end * 0.6 + Vec2(0, sag * end.length() / LONG_ARM_LENGTH);
    std::vector<Vec2> line;
    for (int i = 0; i <= PIECES; ++i) line.push_back(bezier({}, low, end, double(i) / PIECES));
    return line;
}
