/*
 * Moves the aiming mark in one of two ways: by the player's input through move, or toward a
 * position from another peer through hear and glide. Both need activate first and keep the mark
 * inside a fixed field around the weapon. The physics step then handles fading, the way home and
 * the spinning rings, all driven by the charge that the owner of the mark writes into it. The
 * polar effect lives on the battlefield instead of under this node, so its place and opacity are
 * copied over each step.
 */
#include "content/weapons/tesla/Reticle.h"
#include "content/kolv/Foes.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/tesla/TeslaReticlePolarFx.h"
#include "content/weapons/tesla/TeslaThunder.h"
#include "content/weapons/tesla/arc/TeslaArc.h"
#include "engine/math/Easing.h"
#include "engine/physics/Area.h"
#include "engine/scene/Scene.h"
#include "systems/options/Options.h"

REGISTER(Reticle, c) {}

namespace {
// Relative to the weapon. The mark stays between the two corners.
constexpr Vec2 RESTING_PLACE(0, -65), UPPER_LEFT(-470, -355), LOWER_RIGHT(470, 90);
// The mark slows down from this share of the charge on, and has lost this share of its speed at full charge.
constexpr double SLOWDOWN_FROM_CHARGE = 0.8, SLOWDOWN_AT_FULL_CHARGE = 0.6;
// Added to an orb's radius: an orb of radius 40 counts while its centre is less than 52 pixels
// away.
constexpr double ORB_REACH = 12;
constexpr double GLIDE_RATE = 15;           // how quickly it moves to the position sent by another peer
constexpr double SAME_PLACE_DISTANCE = 0.5; // pixels from the pointer

Vec2 withinReach(Vec2 place) { return place.max(UPPER_LEFT).min(LOWER_RIGHT); }
} // namespace

void Reticle::onBuilt() {
    autoAimArea = child<Area>("AutoAimArea");
    inner = child<Node2D>("EffectInner"), outer = child<Node2D>("EffectOuter");
    setOpacity(0.01);
}
void Reticle::onLeave() { hideMark(); }
void Reticle::hideMark() {
    if (polarFx) polarFx->free();
}

void Reticle::init(const std::string& team, bool shown) {
    teamId = team, showcaseMode = shown;
    Data->follow(this, teamId + ".tesla.reticlemaxspeed", &Reticle::setMaxSpeed);
    Data->follow(this, teamId + ".tesla.reticleacceleration", &Reticle::setAcceleration);
    Data->follow(this, teamId + ".tesla.reticlefriction", &Reticle::setFriction);
    Data->follow(this, teamId + ".tesla.autoaim", &Reticle::setAutoaim);
}
void Reticle::setAutoaim(bool on) { autoAimArea->setDetects(on); }

void Reticle::activate(int device, int quickshots) {
    deviceId = device;
    active = true;
    // Without this, glide would pull the mark to a position left from an earlier activation until
    // a new one arrives.
    heard = position();
    if (!polarFx) {
        polarFx = makeScene<TeslaReticlePolarFx>("content/weapons/tesla/ReticlePolarFx");
        Battlefield::addEffect(polarFx.get());
    }
    polarFx->setRemainingQuickshots(quickshots);
    polarFx->setActive(true);
}
void Reticle::deactivate() {
    active = isPerfect = isCharging = false;
    shotCharge = 0;
    currentMoveDirection = {};
    if (polarFx) polarFx->setActive(false);
}
void Reticle::shoot() {
    if (polarFx) polarFx->shoot();
}
void Reticle::setRemainingQuickshots(int amount) {
    if (polarFx) polarFx->setRemainingQuickshots(amount);
}
void Reticle::setPerfect(bool enabled, bool now) {
    isPerfect = now;
    if (polarFx) polarFx->enablePerfectTiming(enabled);
}

// ---- steering ----

// Moves the mark. If it follows the mouse, it is faster the farther the pointer is, but never moves past it.
void Reticle::move(Vec2 way, double dt, Vec2 mouseGlobal) {
    if (!active) return;
    // Distance for this step at full deflection. Up to charge 0.8 nothing is lost; at 0.9 the root
    // is about 0.71, which leaves 58% of the speed; at 1 it leaves 40%. The inner max keeps the
    // root from a negative number.
    double pace =
        maxSpeed * dt *
        (1 - SLOWDOWN_AT_FULL_CHARGE *
                 std::sqrt(std::max(0.0, (shotCharge - SLOWDOWN_FROM_CHARGE) / (1 - SLOWDOWN_FROM_CHARGE))));
    if (Options->useGamepad(deviceId) || showcaseMode)
        currentMoveDirection = way.limitLength();
    else if (!nearly(mouseGlobal, Vec2())) {
        // The direction's length is dt * far * far, capped at 1 and at far / pace. With a pace of
        // 20 and the pointer 10 pixels away the cap is 0.5, so the step is at most 10 pixels and
        // can't overshoot. The 0.01 prevents a division by zero when the pace is zero.
        Vec2 off = mouseGlobal - globalPosition();
        double far = off.length();
        currentMoveDirection =
            far < SAME_PLACE_DISTANCE
                ? Vec2()
                : (off * (dt * far)).limitLength(std::min(1.0, far / std::max(pace, 0.01)));
    } else if (nearly(way, Vec2()))
        currentMoveDirection *= std::max(0.0, 1 - dt * friction);
    else
        currentMoveDirection = (currentMoveDirection + way * (acceleration * dt)).limitLength();
    // Only the position is clamped; the direction is kept, so a mark pushed against a border holds
    // its momentum.
    setPosition(withinReach(position() + currentMoveDirection * pace));
}

// Clamped like the local steering, so a sent position can't take the mark out of the field.
void Reticle::hear(Vec2 place) { heard = withinReach(place); }
void Reticle::glide(double dt) {
    if (active) setPosition(position().lerp(heard, atRate(GLIDE_RATE, dt)));
}

// ---- targets ----

Hittable* Reticle::getAutoaimTarget() const {
    Hittable* nearest = nullptr;
    double least = 1e18;
    for (Area* area : autoAimArea->areas()) {
        auto monster = foeOf(teamId, area);
        // Squared distances are enough here, as they are only compared with each other.
        double far = globalPosition().distanceSquaredTo(area->globalPosition());
        if (monster && far < least) nearest = monster, least = far;
    }
    return nearest;
}
Vec2 Reticle::getShotPosition() const {
    auto target = getAutoaimTarget();
    return target ? target->getCenter() : globalPosition();
}
TeslaThunder* Reticle::getClosestOverlappingOrb() const {
    TeslaThunder* nearest = nullptr;
    double least = 1e18;
    tree().each<TeslaThunder>(teamId + "-tesla-thunder", [&](TeslaThunder& orb) {
        double far = globalPosition().distanceTo(orb.globalPosition());
        if (orb.persistent && !orb.isDying() && far < orb.radius + ORB_REACH && far < least)
            nearest = &orb, least = far;
    });
    return nearest;
}

// ---- the look of the mark: it fades and returns to its resting place when no player steers it ----

void Reticle::physicsStep(double dt) {
    // Fades in within about an eighth of a second, while fading out below takes about two seconds.
    // Opacity never falls below 0.01.
    if (active)
        setOpacity(std::min(1.0, opacity() + 8 * dt));
    else {
        // The rate runs from 6 for a faint mark down to 0.001 for an opaque one, so the mark
        // hardly moves while it is easy to see. The clamp keeps a long step from overshooting the
        // resting place.
        double rate = remap(ease(opacity(), 0.1), 0.01, 1, 6, 0.001);
        setPosition(position().lerp(RESTING_PLACE, clamp(rate * dt, 0, 1)));
        setOpacity(std::max(0.01, opacity() - 0.5 * dt));
    }
    for (auto ring : {inner, outer}) ring->setVisible(active);
    if (polarFx) showMark(dt);
    if (active) turnArcs(dt);
}

void Reticle::showMark(double dt) {
    // Rises from 0 to 1 in 1/30 second and falls twice as fast.
    flash = clamp(flash + (isPerfect ? 30 : -60) * dt, 0, 1);
    double glow = opacity() * (isCharging ? 1.3 : 1.1);
    polarFx->setPosition(globalPosition());
    polarFx->setOpacity(active ? 1 : opacity());
    polarFx->show(shotCharge, isPerfect, flash, active ? glow : 0, dt);
}

void Reticle::turnArcs(double dt) {
    // Wrapping at a full turn causes no jump, because the phase is only multiplied by the whole
    // numbers 1 and -2 before the sine.
    phase = wrap(phase + 1.6 * dt, 0.0, TAU);
    double turn = lerp(6.0, 14.0, shotCharge) * dt;
    // The outer ring spins against the inner one at double speed.
    for (auto [ring, way] : {std::pair(inner, 1), {outer, -2}}) {
        auto trail = ring->child<ArcGroupFollow>();
        ring->setRotation(wrapAngle(ring->rotation() + turn * way));
        trail->setOpacity(0.3 * shotCharge + 0.8);
        trail->interval = lerp(12.0, 4.0, shotCharge);
        trail->arcTtlFactor = lerp(0.8, 0.2, shotCharge);
        // The trail swings over 4 pixels: 12 to 16 from the centre without charge, 4 to 8 at full
        // charge.
        trail->setPosition({lerp(12.0, 4.0, shotCharge) + (std::sin(phase * way) + 1) * 2, 0});
    }
}
