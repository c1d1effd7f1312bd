// The climber's hook: it flies out on a chain, and where it holds, it pulls. There the climber hangs, swings,
// climbs and leaps off. Its player's peer decides all of that; the others show it.
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tarrow/tarrow3/HookKunai.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "content/view/TarrowCamera.h"
#include "engine/physics/Physics.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/logger/Logger.h"
#include "systems/options/TarrowInputSettings.h"

namespace {
constexpr double HOOK_SPEED = 900, MAX_TRAVEL_DISTANCE = 350, ROPE_COOLDOWN = 0.3;
constexpr double CHAIN_MAX_SPEED = 320, CHAIN_GRAVITY = 80; // of the pull, and how it sags
constexpr double AROUND_EDGES = 130;                        // pixels a second
constexpr double STOP_DISTANCE = 30, SLACK = 5, FLYING_SLACK = 25;
constexpr double STUCK_SHARE = 0.2, STUCK_TIME = 0.3; // of its speed toward the hook
constexpr double SHORTEST = 10, LONGEST = 200;        // pixels that it hangs below
constexpr double HANG_MAX_SPEED = 160, CLIMB_SPEED = 80, MOMENTUM = 0.99;
constexpr double PUSHED = 0.3; // a stick that is pushed less climbs nowhere
constexpr double WALL_ALONG = 0.3, WALL_INTO = 0.1, WALL_LEAST = 30;
constexpr double LEAP_ANGLE = 30 * DEGREE;

Vec2 tangentOf(Vec2 radius) { return {-radius.y, radius.x}; }
} // namespace

// ---- a throw ----

void Tarrow3::throwHook() {
    bool isFree = canAct() && !externallyMoved && !loadoutClimbingMode && !drillClimbActive;
    if (!isPlayedHere() || !isFree || motion.hook != HookState::Idle || !isReady("rope")) return;
    if (Vec2 aim = getAimDirection("rope_snap"); aim.length() > 0.01) launchHook(aim.normalized());
}

// In the air, so that it doesn't fall while its player chooses. Where all stands still it can't fall.
void Tarrow3::autoHookHang() {
    if (!isPlayedHere() || !canAct() || GameWorld->paused || externallyMoved || loadoutClimbingMode ||
        drillClimbActive || motion.hook != HookState::Idle || _is_grounded())
        return;
    launchHook(Vec2::UP);
}

// Teleporters and the cabin bring it home into the shaft, where it would fall back into the mine.
void Tarrow3::enableEffects() {
    constexpr double DEEP = 60; // pixels
    bool isHome = Level->getKolv(teamId) && globalPosition().y < Const::KOLV_SECONDARY_STATION_ENTRANCE_Y;
    if (isHome && !testMove({0, DEEP})) autoHookHang();
}

void Tarrow3::launchHook(Vec2 aim) {
    hookFlight = {.place = globalPosition(), .velocity = aim * HOOK_SPEED, .mayGlance = false};
    motion.hook = HookState::Traveling;
    motion.hookPlace = globalPosition();
    cooldownManager->set_cooldown("rope", ROPE_COOLDOWN);
    _apply_facing_hint(aim.x);
}

void Tarrow3::flyHook(double dt) {
    if (motion.hook == HookState::Attached) { // what it sticks in may break, or run away
        bool holds = hookWall && !hookWall->isDying() && hookWall->globalPosition() == hookWallPlace;
        return holds ? void() : clear_hook();
    }
    if (motion.hook != HookState::Traveling) return;
    double way = HOOK_SPEED * dt;
    auto touch = hookFlight.advance(way);
    motion.hookPlace = hookFlight.place;
    if (!touch) {
        if (globalPosition().distanceTo(hookFlight.place) >= MAX_TRAVEL_DISTANCE) clear_hook();
        return;
    }
    if (wallSide() != 0) _exit_wall_slide();
    hookWall = touch->wall;
    hookWallPlace = hookWall ? hookWall->globalPosition() : Vec2();
    motion.hook = HookState::Attached;
    motion.gait = Gait::Pulled;
    cooldownManager->set_cooldown("rope", ROPE_COOLDOWN);
    chainGravityVelocity = chainStuckTimer = 0;
    chainReached = INFINITY;
}

// ---- letting go ----

// While something else has the keys it holds on: there it hung itself up.
void Tarrow3::releaseHookInput() {
    if (isPlayedHere() && (_allowHookDetach || motion.hook == HookState::Idle)) clear_hook();
}

void Tarrow3::clear_hook() {
    motion.hook = HookState::Idle;
    hookWall = nullptr;
    airReleaseDecelActive = lastAirHadInput = false;
    if (!chainActive()) return;
    bool hung = motion.gait == Gait::Hanging;
    motion.gait = Gait::Air;
    resetJumps();
    if (hung) return;
    jumpCount = 1; // the pull was its leap from the ground
    firstJumpGraceTimer = 0;
}

// ---- on the chain ----

bool Tarrow3::swingOnChain(double dt) {
    flyHook(dt);
    if (externallyMoved) clear_hook();
    if (!chainActive()) return false;
    landingAnticipationActive = false;
    if (motion.gait == Gait::Hanging && std::exchange(justPressedUp, false) && _attempt_chain_jump())
        return false;
    motion.gait == Gait::Pulled ? bePulled(dt) : hang(dt);
    return true;
}

void Tarrow3::bePulled(double dt) {
    Vec2 way = motion.hookPlace - globalPosition();
    if (way.length() <= STOP_DISTANCE) return beginToHang();
    chainGravityVelocity = std::min(chainGravityVelocity + CHAIN_GRAVITY * dt, CHAIN_MAX_SPEED);
    Vec2 speed = way.limitLength(CHAIN_MAX_SPEED * dt) / dt + Vec2(0, chainGravityVelocity);
    // Caught below an edge it slides along it, toward the hook.
    auto atLeast = [](float& part, double toward) {
        if (std::abs(toward) > 1 && std::abs(part) < AROUND_EDGES)
            part = std::copysign(float(AROUND_EDGES), float(toward));
    };
    if (isOnCeiling()) atLeast(speed.x, way.x);
    if (isOnWall()) atLeast(speed.y, way.y);
    setVelocity(speed.limitLength(CHAIN_MAX_SPEED));
    Vec2 before = globalPosition();
    moveAndSlide(dt);
    setVelocity((globalPosition() - before) / dt);
    if (!_check_chain_stuck(dt)) return;
    Logger->warn("Tarrow3 stuck during chain pull, canceling hook", "Tarrow3._handle_chain_stuck");
    clear_hook();
}

bool Tarrow3::_check_chain_stuck(double dt) {
    double left = globalPosition().distanceTo(motion.hookPlace);
    bool advances = std::exchange(chainReached, left) - left > STUCK_SHARE * CHAIN_MAX_SPEED * dt;
    chainStuckTimer = advances ? 0 : chainStuckTimer + dt;
    return chainStuckTimer >= STUCK_TIME;
}

void Tarrow3::beginToHang() {
    motion.gait = Gait::Hanging;
    resetJumps();
    hangLength = clamp(globalPosition().distanceTo(motion.hookPlace) + SLACK, SHORTEST, LONGEST);
    setVelocity(velocity().limitLength(HANG_MAX_SPEED));
}

void Tarrow3::hang(double dt) {
    Vec2 radius = globalPosition() - motion.hookPlace;
    double stick = moveDirectionInput.y;
    int climb = stick > PUSHED ? 1 : stick < -PUSHED ? -1 : 0; // up is shorter
    if (climb < 0 && (isOnCeiling() || isOnWall()) &&
        physics().cast({.from = globalPosition(),
                        .to = motion.hookPlace + radius.normalized() * 2,
                        .mask = mask(),
                        .except = {id()}}))
        return clear_hook(); // around that edge no chain pulls it
    double length = clamp(hangLength + climb * CLIMB_SPEED * dt, SHORTEST, LONGEST);
    if (std::exchange(hangLength, length) == length) climb = 0;
    if (climb == 0 && !isOnWall() && radius.length() > hangLength + 0.1)
        hangLength = clamp(radius.length(), SHORTEST, LONGEST);

    Vec2 speed = climb == 0 ? _calculate_chain_slack_velocity(dt) : _calculate_chain_rod_velocity(dt, climb);
    setVelocity(speed.limitLength(HANG_MAX_SPEED));
    Vec2 momentum = velocity(), before = globalPosition();
    moveAndSlide(dt);
    if (isOnFloor()) {
        clear_hook();
        setVelocity({});
        return checkGrounded();
    }
    for (auto& hit : slideHits())
        if (std::abs(hit.normal.x) > 0.5 && momentum.length() > WALL_LEAST && momentum.dot(hit.normal) < 0) {
            Vec2 along = tangentOf(hit.normal);
            momentum = along * (momentum.dot(along) * WALL_ALONG) +
                       hit.normal * (momentum.dot(hit.normal) * WALL_INTO);
            break;
        }
    setVelocity(climb == 0 ? momentum : (globalPosition() - before) / dt);
}

// It climbs: its swing goes on, while its distance changes.
Vec2 Tarrow3::_calculate_chain_rod_velocity(double dt, int climb) const {
    Vec2 radius = globalPosition() - motion.hookPlace;
    double length = radius.length();
    Vec2 out = length > 0.001 ? radius / length : Vec2::DOWN, along = tangentOf(out);
    double next = clamp(length + climb * CLIMB_SPEED * dt, SHORTEST, LONGEST);
    Vec2 falling = velocity() * MOMENTUM + Vec2(0, GRAVITY * dt);
    return along * falling.dot(along) + out * ((next - length) / dt);
}

// It falls, as far as its chain lets it.
Vec2 Tarrow3::_calculate_chain_slack_velocity(double dt) const {
    Vec2 falling = velocity() * MOMENTUM + Vec2(0, GRAVITY * dt);
    Vec2 radius = globalPosition() + falling * dt - motion.hookPlace;
    if (radius.length() <= hangLength + 0.001) return falling;
    Vec2 out = radius.normalized(), along = tangentOf(out);
    Vec2 held = (motion.hookPlace + out * hangLength - globalPosition()) / dt;
    return along * held.dot(along);
}

bool Tarrow3::_attempt_chain_jump() {
    if (jumpCount >= setting(".tarrow3.maxjumps")) return false;
    bool right = motion.facesRight;
    clear_hook();
    _start_jump();
    double up = velocity().y * std::sin(LEAP_ANGLE), aside = std::abs(velocity().y) * std::cos(LEAP_ANGLE);
    setVelocity({right ? aside : -aside, up});
    return true;
}

// ---- what its player sees ----

// All peers know its stick and its speed.
int Tarrow3::chainClimb() const {
    constexpr double LEAST = CLIMB_SPEED / 4;
    if (motion.gait != Gait::Hanging) return 0;
    double stick = moveDirectionInput.y,
           out = velocity().dot((globalPosition() - motion.hookPlace).normalized());
    return stick < -PUSHED && out < -LEAST ? -1 : stick > PUSHED && out > LEAST ? 1 : 0;
}

// It looks where it aims, else toward the hook.
void Tarrow3::_apply_chain_hang_animation() {
    constexpr double ASIDE = 0.5;
    if (!isPlayedHere()) return;
    double aim = getAimDirection("aim2_snap").x, off = motion.hookPlace.x - globalPosition().x;
    if (std::abs(aim) > TOUCHED)
        lastFacingRight = aim > 0;
    else if (std::abs(off) > ASIDE)
        lastFacingRight = off > 0;
    motion.facesRight = lastFacingRight;
}

// The view leads to where the hook will be, but keeps the climber in it.
void Tarrow3::_update_hook_camera(double dt) {
    constexpr double RAMP = 2.8, TOWARD = 5, BACK = 4, LEAD = 1, SHOWN = 0.35; // of the view, off its middle
    auto camera = as<TarrowCamera>(InputSystem->getCamera(playerId));
    if (!camera) return;
    bool leads = motion.hook != HookState::Idle && !isInsideKolv;
    _hookCameraRamp = leads ? std::min(1.0, _hookCameraRamp + RAMP * dt) : 0;
    Vec2 goal;
    if (leads) {
        Vec2 drift = motion.hook == HookState::Traveling ? hookFlight.velocity * LEAD : Vec2();
        Vec2 ahead = (motion.hookPlace + drift - globalPosition()).limitLength(MAX_TRAVEL_DISTANCE);
        goal = ahead * (input_settings->rope_camera_follow * _hookCameraRamp);
        Vec2 most = Vec2(camera->view().logicalSize()) / camera->zoom() * SHOWN;
        goal = {clamp(goal.x, -most.x, most.x), clamp(goal.y, -most.y, most.y)};
    } else if (_hookCameraPositionOffset.length() < 1) {
        if (_hookCameraPositionOffset != Vec2()) camera->targetOffset = _hookCameraPositionOffset = {};
        return;
    }
    _hookCameraPositionOffset =
        _hookCameraPositionOffset.lerp(goal, std::min(1.0, (leads ? TOWARD : BACK) * dt));
    camera->targetOffset = _hookCameraPositionOffset;
}

// On every peer alike.
void Tarrow3::showHook(double dt) {
    if (motion.hook == HookState::Idle) {
        if (auto old = std::exchange(hook, {})) old->request_detach();
        return;
    }
    if (!hook) {
        hook = makeScene<HookKunai>(HookKunai::SCENE);
        hook->owner = getChainSpawnNode();
        parent()->insert(index(), hook.get()); // behind it
        hook->setGlobalPosition(globalPosition());
        if (motion.hook == HookState::Traveling) {
            child<Sound>("ThrowRope")->startSound();
            lastFacingRight = motion.hookPlace.x >= globalPosition().x;
            tarrow_sprite->restart(sided("throw_kunai_"));
        }
    }
    constexpr double CATCHES_UP = 1.3; // the others hear of it only now and then
    Vec2 place = isPlayedHere()
                     ? motion.hookPlace
                     : hook->globalPosition().moveToward(motion.hookPlace, HOOK_SPEED * CATCHES_UP * dt);
    bool holds = motion.hook == HookState::Attached && place == motion.hookPlace;
    bool sags = isPlayedHere() && motion.gait == Gait::Hanging; // nobody else knows how long it is
    double spare = sags ? std::max(0.0, hangLength - globalPosition().distanceTo(place)) : 0;
    hook->hold(place, holds, holds ? spare : FLYING_SLACK, dt);
}
