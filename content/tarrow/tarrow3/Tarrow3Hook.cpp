#include "content/tarrow/tarrow3/Tarrow3Hook.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tarrow/tarrow3/HookKunai.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "content/view/TarrowCamera.h"
#include "engine/physics/Physics.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "systems/input/InputSystem.h"
#include "systems/logger/Logger.h"
#include "systems/options/TarrowInputSettings.h"

using Gait = Tarrow3Motion::Gait;
using HookState = Tarrow3Motion::HookState;

namespace {
constexpr double HOOK_SPEED = 900, CHAIN_MAX_TRAVEL_DISTANCE = 350, ROPE_COOLDOWN = 0.3;
// Highest speed of the pull, and gravity during it.
constexpr double CHAIN_MAX_SPEED = 320, CHAIN_GRAVITY = 80;
// The least speed with which a jumper who is stuck below an edge slides along it.
constexpr double EDGE_SLIDE_SPEED = 130;
constexpr double CHAIN_RETRACTION_STOP_DISTANCE = 30, CHAIN_TOTAL_SLACK = 25, CHAIN_LINK_LENGTH = 5;
// A jumper that the chain pulls is stuck if it gets nearer to the hook at less than this share of the top
// speed for this time.
constexpr double STUCK_SPEED_SHARE = 0.2, STUCK_SECONDS = 0.3;
constexpr double SHORTEST_CHAIN = 2 * CHAIN_LINK_LENGTH, LONGEST_CHAIN = 40 * CHAIN_LINK_LENGTH;
constexpr double CHAIN_HANG_MAX_SPEED = 160, CHAIN_HANG_CLIMB_SPEED = 80, CHAIN_HANG_MOMENTUM_DECAY = 0.99;
constexpr double LEAST_CLIMBING_INPUT = 0.3; // a weaker push of the stick doesn't climb
constexpr double CHAIN_HANG_WALL_COLLISION_DAMPING = 0.3, CHAIN_HANG_WALL_COLLISION_NORMAL_DAMPING = 0.1,
                 CHAIN_HANG_WALL_COLLISION_MIN_SPEED = 30;

Vec2 tangentOf(Vec2 radius) { return {-radius.y, radius.x}; }
double withinChain(double length) { return clamp(length, SHORTEST_CHAIN, LONGEST_CHAIN); }

// Returns the momentum of a swinging jumper after it has hit these walls.
Vec2 afterWalls(Vec2 momentum, std::span<const Hit> walls) {
    for (auto& hit : walls) {
        double into = momentum.dot(hit.normal);
        if (std::abs(hit.normal.x) <= 0.5 || into >= 0 ||
            momentum.length() <= CHAIN_HANG_WALL_COLLISION_MIN_SPEED)
            continue;
        Vec2 along = tangentOf(hit.normal);
        return along * (momentum.dot(along) * CHAIN_HANG_WALL_COLLISION_DAMPING) +
               hit.normal * (into * CHAIN_HANG_WALL_COLLISION_NORMAL_DAMPING);
    }
    return momentum;
}
} // namespace

Tarrow3Hook::Tarrow3Hook(Tarrow3& jumper) : jumper(jumper), motion(jumper.motion) {}
Vec2 Tarrow3Hook::fromHook() const { return jumper.globalPosition() - motion.hookPlace; }

// ---- a throw ----

void Tarrow3Hook::launch(Vec2 aim) {
    Vec2 from = jumper.globalPosition();
    flight = {.place = from, .velocity = aim * HOOK_SPEED, .mayGlance = false};
    motion.hook = HookState::Traveling;
    motion.hookPlace = from;
    jumper.cooldownManager->setCooldown("rope", ROPE_COOLDOWN);
}

void Tarrow3Hook::fly(double dt) {
    if (motion.hook == HookState::Attached) { // the thing that holds the hook may break or move away
        bool holds = wall && !wall->isDying() && wall->globalPosition() == wallPlace;
        return holds ? void() : clearHook();
    }
    if (motion.hook != HookState::Traveling) return;
    double way = HOOK_SPEED * dt;
    auto touch = flight.advance(way);
    motion.hookPlace = flight.place;
    if (!touch) return fromHook().length() < CHAIN_MAX_TRAVEL_DISTANCE ? void() : clearHook();
    wall = touch->wall;
    wallPlace = wall ? wall->globalPosition() : Vec2();
    motion.hook = HookState::Attached;
    jumper.attachToChain();
    jumper.cooldownManager->setCooldown("rope", ROPE_COOLDOWN);
    chainGravityVelocity = chainStuckTimer = 0;
    previousChainDistance = INFINITY;
}

void Tarrow3Hook::clearHook() {
    motion.hook = HookState::Idle;
    wall = nullptr;
    jumper.detachFromChain();
}

// ---- on the chain ----

void Tarrow3Hook::updateChainMotion(double dt) { motion.gait == Gait::Pulled ? bePulled(dt) : hang(dt); }

void Tarrow3Hook::bePulled(double dt) {
    Vec2 way = -fromHook();
    if (way.length() <= CHAIN_RETRACTION_STOP_DISTANCE) return beginToHang();
    chainGravityVelocity = std::min(chainGravityVelocity + CHAIN_GRAVITY * dt, CHAIN_MAX_SPEED);
    Vec2 speed = way.limitLength(CHAIN_MAX_SPEED * dt) / dt + Vec2(0, chainGravityVelocity);
    // A jumper that is stuck below an edge slides along it toward the hook.
    auto atLeast = [](float& part, double toward) {
        if (std::abs(toward) > 1 && std::abs(part) < EDGE_SLIDE_SPEED)
            part = std::copysign(float(EDGE_SLIDE_SPEED), float(toward));
    };
    if (jumper.isOnCeiling()) atLeast(speed.x, way.x);
    if (jumper.isOnWall()) atLeast(speed.y, way.y);
    jumper.setVelocity(speed.limitLength(CHAIN_MAX_SPEED));
    Vec2 before = jumper.globalPosition();
    jumper.moveAndSlide(dt);
    jumper.setVelocity((jumper.globalPosition() - before) / dt);
    if (!checkChainStuck(dt)) return;
    Logger->warn("Tarrow3 stuck during chain pull, canceling hook", "Tarrow3._handle_chain_stuck");
    clearHook();
}

bool Tarrow3Hook::checkChainStuck(double dt) {
    double left = fromHook().length();
    bool advances =
        std::exchange(previousChainDistance, left) - left > STUCK_SPEED_SHARE * CHAIN_MAX_SPEED * dt;
    chainStuckTimer = advances ? 0 : chainStuckTimer + dt;
    return chainStuckTimer >= STUCK_SECONDS;
}

void Tarrow3Hook::beginToHang() {
    motion.gait = Gait::Hanging;
    jumper.resetJumps();
    hangLength = withinChain(fromHook().length() + CHAIN_LINK_LENGTH);
    jumper.setVelocity(jumper.velocity().limitLength(CHAIN_HANG_MAX_SPEED));
}

void Tarrow3Hook::hang(double dt) {
    if (isAroundEdge()) return clearHook();
    int climb = adjustHangLength(dt);
    Vec2 speed = climb == 0 ? calculateChainSlackVelocity(dt) : calculateChainRodVelocity(dt, climb);
    jumper.setVelocity(speed.limitLength(CHAIN_HANG_MAX_SPEED));
    Vec2 momentum = jumper.velocity(), before = jumper.globalPosition();
    jumper.moveAndSlide(dt);
    if (jumper.isOnFloor()) {
        clearHook();
        jumper.setVelocity({});
        return jumper.checkGrounded();
    }
    jumper.setVelocity(climb == 0 ? afterWalls(momentum, jumper.slideHits())
                                  : (jumper.globalPosition() - before) / dt);
}

// True if the player steers up, the jumper touches rock, and an edge is between the jumper and the hook. The
// chain doesn't pull the jumper around the edge.
bool Tarrow3Hook::isAroundEdge() const {
    constexpr double DISTANCE_BEFORE_HOOK = 2; // the ray must not hit the rock that holds the hook
    if (jumper.moveDirectionInput.y >= -LEAST_CLIMBING_INPUT || !(jumper.isOnCeiling() || jumper.isOnWall()))
        return false;
    return bool(physics().cast({.from = jumper.globalPosition(),
                                .to = motion.hookPlace + fromHook().normalized() * DISTANCE_BEFORE_HOOK,
                                .mask = jumper.mask(),
                                .except = {jumper.id()}}));
}

int Tarrow3Hook::adjustHangLength(double dt) {
    double stick = jumper.moveDirectionInput.y, radius = fromHook().length();
    int climb = stick > LEAST_CLIMBING_INPUT ? 1 : stick < -LEAST_CLIMBING_INPUT ? -1 : 0;
    double length = withinChain(hangLength + climb * CHAIN_HANG_CLIMB_SPEED * dt);
    if (std::exchange(hangLength, length) == length) climb = 0;
    if (climb == 0 && !jumper.isOnWall() && radius > hangLength + 0.1) hangLength = withinChain(radius);
    return climb;
}

// The velocity while the jumper climbs along the chain: it goes on swinging, while its distance to the hook
// changes.
Vec2 Tarrow3Hook::calculateChainRodVelocity(double dt, int climb) const {
    Vec2 radius = fromHook();
    double length = radius.length();
    Vec2 out = length > 0.001 ? radius / length : Vec2::DOWN, along = tangentOf(out);
    double next = withinChain(length + climb * CHAIN_HANG_CLIMB_SPEED * dt);
    Vec2 falling = jumper.velocity() * CHAIN_HANG_MOMENTUM_DECAY + Vec2(0, Tarrow3::GRAVITY * dt);
    return along * falling.dot(along) + out * ((next - length) / dt);
}

// The velocity while the jumper doesn't climb: it falls as far as the chain allows, and then swings.
Vec2 Tarrow3Hook::calculateChainSlackVelocity(double dt) const {
    Vec2 falling = jumper.velocity() * CHAIN_HANG_MOMENTUM_DECAY + Vec2(0, Tarrow3::GRAVITY * dt);
    Vec2 radius = fromHook() + falling * dt;
    if (radius.length() <= hangLength + 0.001) return falling;
    Vec2 out = radius.normalized(), along = tangentOf(out);
    Vec2 held = (out * hangLength - fromHook()) / dt;
    return along * held.dot(along);
}

// Uses only what all peers know, such as the jumper's stick and speed.
int Tarrow3Hook::climbs() const {
    constexpr double LEAST_CLIMBING_SPEED = CHAIN_HANG_CLIMB_SPEED / 4;
    if (motion.gait != Gait::Hanging) return 0;
    double stick = jumper.moveDirectionInput.y, out = jumper.velocity().dot(fromHook().normalized());
    return stick < -LEAST_CLIMBING_INPUT && out < -LEAST_CLIMBING_SPEED ? -1
           : stick > LEAST_CLIMBING_INPUT && out > LEAST_CLIMBING_SPEED ? 1
                                                                        : 0;
}

// ---- pictures and sounds ----

// Moves the camera toward where the hook will be, but keeps the jumper in view.
void Tarrow3Hook::updateHookCamera(double dt) {
    constexpr double HOOK_CAMERA_RAMP_SPEED = 2.8, HOOK_CAMERA_SMOOTHING = 5, HOOK_CAMERA_POSITION_SPEED = 4,
                     HOOK_CAMERA_VELOCITY_LEAD = 1;
    // Of the view: the camera's offset, and the jumper's distance from the middle.
    constexpr double MOST_OFFSET_SHARE = 0.35, MOST_DISTANCE_SHARE = 0.4;
    auto camera = as<TarrowCamera>(InputSystem->getCamera(jumper.playerId));
    if (!camera) return;
    Vec2& offset = hookCameraPositionOffset;
    bool leads = motion.hook != HookState::Idle && !jumper.isInsideKolv;
    hookCameraRamp = leads ? std::min(1.0, hookCameraRamp + HOOK_CAMERA_RAMP_SPEED * dt) : 0;
    auto within = [&](double share, Vec2 way) {
        Vec2 most = Vec2(camera->view().logicalSize()) / camera->zoom() * share;
        return way.min(most).max(-most);
    };
    Vec2 goal;
    if (leads) {
        Vec2 drift =
            motion.hook == HookState::Traveling ? flight.velocity * HOOK_CAMERA_VELOCITY_LEAD : Vec2();
        Vec2 ahead = (drift - fromHook()).limitLength(CHAIN_MAX_TRAVEL_DISTANCE);
        goal = within(MOST_OFFSET_SHARE, ahead * (jumper.inputSettings->ropeCameraFollow * hookCameraRamp));
    } else if (offset.length() < 1) {
        if (offset != Vec2()) camera->targetOffset = offset = {};
        return;
    }
    double rate = leads ? HOOK_CAMERA_SMOOTHING : HOOK_CAMERA_POSITION_SPEED;
    offset = offset.lerp(goal, std::min(1.0, rate * dt));
    if (leads) { // the camera runs on when the jumper stops suddenly, and must turn back in time
        Vec2 off = jumper.globalPosition() - camera->globalPosition();
        offset = within(MOST_OFFSET_SHARE, offset + off - within(MOST_DISTANCE_SHARE, off));
    }
    camera->targetOffset = offset;
}

void Tarrow3Hook::show(double dt) {
    if (motion.hook == HookState::Idle) {
        if (auto old = std::exchange(picture, {})) old->requestDetach();
        return;
    }
    if (!picture) {
        picture = makeScene<HookKunai>(HookKunai::SCENE);
        picture->owner = jumper.getChainSpawnNode();
        jumper.parent()->insert(jumper.index(), picture.get()); // drawn behind the jumper
        picture->setGlobalPosition(jumper.globalPosition());
    }
    // On other peers the picture flies faster, as news of the hook comes late.
    constexpr double CATCH_UP_FACTOR = 1.3;
    bool isOwn = jumper.isPlayedHere();
    Vec2 place =
        isOwn ? motion.hookPlace
              : picture->globalPosition().moveToward(motion.hookPlace, HOOK_SPEED * CATCH_UP_FACTOR * dt);
    bool holds = motion.hook == HookState::Attached && place == motion.hookPlace;
    bool sags = isOwn && motion.gait == Gait::Hanging; // other peers don't know the chain's length
    double spare = sags ? std::max(0.0, hangLength - jumper.globalPosition().distanceTo(place)) : 0;
    picture->hold(place, holds, holds ? spare : CHAIN_TOTAL_SLACK, dt);
}
