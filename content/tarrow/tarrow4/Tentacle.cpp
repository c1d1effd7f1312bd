#include "content/tarrow/tarrow4/Tentacle.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "engine/math/Bezier.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"

REGISTER(Tentacle, c) { c.field("attachment_cooldown", &Tentacle::attachment_cooldown); }

namespace {
using Settings = Tarrow4GameplaySettings;
constexpr double LONGEST_TRAVEL_FACTOR = 1.2; // times an arm's reach; a claw stops travelling beyond it
constexpr double LEAST_SPEED_SHARE = 0.5;     // a claw never gets slower than this share of its speed
constexpr double FREE_CLAW_DISTANCE = 40;     // a free claw stays this near to the body
constexpr double VIEW_CURVE_MIN = 25, VIEW_CURVE_MAX = 35, LONG_ARM_LENGTH = 60,
                 STRAIGHT_FACTOR = 0.8; // share of its bend that a long arm loses
} // namespace

void Tentacle::onBuilt() {
    clawSprite = child<AnimatedSprite>("Claw");
    arm = child<Line>("Arm");
    hitParticles = clawSprite->child<Particles>("HitParticles");
    speedParticles = clawSprite->child<Particles>("Static");
    view_curve_base = Program::current->random.real(VIEW_CURVE_MIN, VIEW_CURVE_MAX);
}
void Tentacle::onReady() {
    tarrow = ancestor<Tarrow>();
    claw = clawBefore = idle_target = bodyBefore = body();
}
void Tentacle::setTexture(const Shared<Texture>& texture) { arm->texture = texture; }
Vec2 Tentacle::body() const { return tarrow->globalPosition(); }

// ---- holding on ----

void Tentacle::attach_to(Node* target, Vec2 point, Vec2 from, Vec2 normal) {
    grip = Grip::Travelling;
    held = target;
    attachmentPoint = point;
    attachedNormal = normal;
    // A teleport may have left the claw far behind.
    arc_start = body() + (from - body()).limitLength(LONGEST_TRAVEL_FACTOR * Tentacles::REACH);
    arc_progress = 0;
    view_curve_base = Program::current->random.real(VIEW_CURVE_MIN, VIEW_CURVE_MAX);
}

void Tentacle::detach() {
    grip = Grip::None;
    detached(claw, std::exchange(held, {}).get());
}

void Tentacle::physicsStep(double dt) {
    clawBefore = claw;
    Vec2 moved = body() - std::exchange(bodyBefore, body());
    cooldown_timer = std::max(0.0, cooldown_timer - dt);
    if (grip == Grip::Planted && held.gone()) grip = Grip::None;
    std::erase_if(carried_resources, [](auto& each) { return !each; });
    if (is_carrying()) return carry(dt);
    is_grabbing = false;
    if (is_mining) return mine(dt);
    if (grip == Grip::Travelling) return travel(dt);
    if (grip == Grip::Planted) return moveClaw(attachmentPoint, dt);
    claw += moved; // the claw moves with the surface
    idle(dt);
}

void Tentacle::moveClaw(Vec2 to, double dt) {
    claw_velocity = (to - claw) / dt;
    claw = to;
}

// Moves the claw to its goal in an arc that bends toward the body.
void Tentacle::travel(double dt) {
    if (body().distanceTo(attachmentPoint) > LONGEST_TRAVEL_FACTOR * Tentacles::REACH) {
        grip = Grip::None;
        held = nullptr;
        claw_velocity = {};
        return idle(dt);
    }
    Vec2 way = attachmentPoint - arc_start;
    double speed = std::min(Settings::TENTACLE_MOVE_SPEED_SCALE * parent_tentacles->tarrow_move_speed,
                            Settings::TENTACLE_MOVE_SPEED_MAX);
    if (auto& curve = parent_tentacles->speed_curve)
        speed *= std::max(curve->at(arc_progress), LEAST_SPEED_SHARE);
    arc_progress += dt / std::max(way.length() / speed, 0.01);
    if (arc_progress >= 1) {
        grip = Grip::Planted;
        claw = attachmentPoint;
        claw_velocity = {};
        cooldown_timer = attachment_cooldown;
        return attached(attachmentPoint, held);
    }
    constexpr double ARC_HEIGHT = 7;
    Vec2 straight = arc_start + way * arc_progress, aside = body() - straight;
    double bow = way == Vec2() ? ARC_HEIGHT : std::abs(way.normalized().cross(body() - arc_start)) * 2 / 3;
    Vec2 toBody = aside == Vec2() ? Vec2::UP : aside.normalized();
    moveClaw(straight + toBody * (bow * std::sin(PI * arc_progress)), dt);
}

void Tentacle::spring(Vec2 to, double stiffness, double damping, double dt) {
    claw_velocity += ((to - claw) * stiffness - claw_velocity * damping) * dt;
    claw += claw_velocity * dt;
}

void Tentacle::idle(double dt) {
    spring(idle_target, 60, 8, dt);
    Vec2 out = claw - body();
    if (out.length() <= FREE_CLAW_DISTANCE) return;
    Vec2 way = out.normalized();
    claw = body() + way * FREE_CLAW_DISTANCE;
    claw_velocity -= way * std::max(0.0, claw_velocity.dot(way));
}

// ---- look ----

// Draws both ends at their positions between two steps.
void Tentacle::frame(double dt) {
    if (!isVisibleInTree()) return;
    double share = Program::current->shareOfStep();
    draw(shownGlobalTransform(share).toInner(clawBefore.lerp(claw, share)), dt);
}

// Draws the arm from the shoulder, which is its origin.
void Tentacle::draw(Vec2 end, double dt) {
    constexpr double SHORTEST_BENT_ARM = 2, ROTATION_SPEED = 15, MINING_ROPE_SAG = 12, SAG_WITH_LOAD = 18;
    bool holds = is_grounded() && !is_carrying() && !is_mining;
    std::vector<Vec2>& line = arm->points;
    if (end.length() < SHORTEST_BENT_ARM) {
        line = {Vec2(), end};
        current_bend_vec = {};
    } else
        line = is_carrying()   ? hangingCurve(end, SAG_WITH_LOAD)
               : !is_mining    ? holdingCurve(end, dt)
               : mining_target ? strikingCurve(end)
                               : hangingCurve(end, MINING_ROPE_SAG);
    std::ranges::reverse(line);

    Vec2 tip = line[0] - line[1];
    double wanted = is_mining && !is_carrying() && mining_target ? strikeAngle : tip.angle();
    clawAngle = lerpAngle(clawAngle, wanted, atRate(ROTATION_SPEED, dt));
    clawSprite->setPosition(end);
    clawSprite->setRotation(clawAngle);
    clawSprite->setDrawOrder(is_mining ? 1 : 0); // a fist is drawn in front of the body
    clawSprite->play(holds || is_carrying() ? "attached" : is_mining ? "fist" : "open");
    constexpr double STRIKING_SPEED = 400; // of a fist that is about to hit
    bool isThrown = is_mining && !is_carrying() && claw_velocity.length() > STRIKING_SPEED;
    hitParticles->setEmitting(isThrown || holds);
}

// The curve of the arm: an S while it holds on, a loose arc while it is free.
std::vector<Vec2> Tentacle::holdingCurve(Vec2 end, double dt) {
    constexpr int PIECES = 20;
    double stretch = std::min(end.length() / LONG_ARM_LENGTH, 1.0);
    double strength = view_curve_base * stretch * (1 - STRAIGHT_FACTOR * stretch);
    Vec2 bend = Vec2::DOWN;
    if (is_attached()) {
        bend = -end.normalized().orthogonal();
        if (bend.dot(attachedNormal) < 0) bend = -bend;
    }
    current_bend_vec = current_bend_vec.lerp(bend * strength, atRate(5, dt));
    current_s_factor = lerp(current_s_factor, is_attached() ? -1 : 1, atRate(5, dt));
    double s = current_s_factor;
    Vec2 near = end * 0.25 + current_bend_vec * (-0.15 + 0.65 * s);
    Vec2 middle = end * 0.5 + current_bend_vec * (0.5 + 0.5 * s);
    Vec2 far = end * 0.75 + current_bend_vec * (0.65 - 0.15 * s);
    std::vector<Vec2> line;
    for (int i = 0; i <= PIECES; ++i) line.push_back(bezier({}, near, middle, far, end, double(i) / PIECES));
    return line;
}

std::vector<Vec2> Tentacle::hangingCurve(Vec2 end, double sag) const {
    constexpr int PIECES = 10;
    Vec2 low = end * 0.6 + Vec2(0, sag * end.length() / LONG_ARM_LENGTH);
    std::vector<Vec2> line;
    for (int i = 0; i <= PIECES; ++i) line.push_back(bezier({}, low, end, double(i) / PIECES));
    return line;
}
