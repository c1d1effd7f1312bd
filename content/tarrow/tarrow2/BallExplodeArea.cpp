/*
 * Runs the lens as a cycle of states. explode() starts Catching, in which each physics step makes
 * the spheres inside explode; countSphere() tallies them. After a second disable() settles the
 * cooldown and the lens rests. Once the cooldown is over it closes and becomes Idle again.
 */
#include "content/tarrow/tarrow2/BallExplodeArea.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/math/Easing.h"
#include "engine/physics/Shape.h"
#include "engine/render/Sprite.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"

REGISTER(BallExplodeArea, c) {}

namespace {
constexpr double WIDE_RADIUS = 60, NARROW_RADIUS = 16;
// Times in seconds, counted from when the lens begins to open.
constexpr double OPEN_AT = 0.1, NARROWS_AT = 0.7, CATCHES_UNTIL = 1, NARROW_AT = 1.5;
constexpr double CLOSING_SECONDS = 0.5;

// Opens to 60 within 0.1 seconds, holds that until 0.7, and reaches 16 at 1.5. Narrowing overlaps
// with catching: at 1.1 seconds share is 0.5, but spheres are caught only until 1.
double radiusAt(double time) {
    if (time < NARROWS_AT) return WIDE_RADIUS * eased(clamp(time / OPEN_AT, 0, 1), Easing::Quart, Way::Out);
    double share = clamp((time - NARROWS_AT) / (NARROW_AT - NARROWS_AT), 0, 1);
    return lerp(WIDE_RADIUS, NARROW_RADIUS, eased(share, Easing::Back, Way::In));
}
} // namespace

void BallExplodeArea::onBuilt() {
    circle = child<Shape>("BallCatchCollision");
    lens = child<Sprite>("Lens");
}

void BallExplodeArea::start(const std::string& playerId) {
    Data->follow(this, playerId + ".tarrow2.explodespheres", &BallExplodeArea::bought, playerId);
}
void BallExplodeArea::bought(std::string owner, bool isOwned) {
    if (isOwned && tarrow && owner == tarrow->playerId) Level->addTutorial(this, "tarrow2_explode", owner);
}

void BallExplodeArea::explode() {
    ballsExploded = 0;
    time = 0;
    state = State::Catching;
}

void BallExplodeArea::countSphere() {
    ++ballsExploded;
    tarrow->startAction("ExplodeTrigger");
}

void BallExplodeArea::physicsStep(double dt) {
    if (!tarrow) return;
    if (state == State::Idle) {
        // A loaded run may begin in the middle of a cooldown, during which the lens is visible.
        if (tarrow->ballActionCooldown <= 0 || !tarrow->implodes()) return;
        state = State::Resting;
        // Skips the opening and the catching: the lens appears narrow at once and may close as
        // soon as the cooldown ends.
        time = NARROW_AT;
    }
    time += dt;
    if (state == State::Closing) {
        // Shrinks from the narrow radius to 0, so the last step also hides the lens before the
        // state becomes Idle.
        setRadius(NARROW_RADIUS * (1 - eased(clamp(time / CLOSING_SECONDS, 0, 1), Easing::Quad, Way::In)));
        if (time >= CLOSING_SECONDS) state = State::Idle;
        return;
    }
    setRadius(radiusAt(time));
    if (state == State::Catching) {
        for (Pinball* sphere : spheresInside()) sphere->explode(*tarrow);
        if (time >= CATCHES_UNTIL) disable();
    } else if (tarrow->ballActionCooldown <= 0 && time >= NARROW_AT) {
        // Even after a short cooldown, closing waits until the lens is fully narrow, as it starts
        // from that radius. The time restarts because Closing counts from its own beginning.
        state = State::Closing;
        time = 0;
        child<Sound>("ExplodeReady")->startSound();
    }
}

// Ends the action. If no sphere has imploded, the cooldown is short.
void BallExplodeArea::disable() {
    constexpr double VAIN_COOLDOWN_SHARE = 0.15;
    constexpr int SPHERES_FOR_ACHIEVEMENT = 3;
    state = State::Resting;
    // A cooldown with 10 seconds left drops to 1.5.
    if (ballsExploded == 0) tarrow->ballActionCooldown *= VAIN_COOLDOWN_SHARE;
    if (ballsExploded >= SPHERES_FOR_ACHIEVEMENT && tarrow->isPlayedHere())
        Achievements->triggerIfOpen("TARROW2_EXPLODE");
    child<Sound>("ExplodeOff")->startSound();
}

void BallExplodeArea::setRadius(double radius) {
    bool isOpen = radius > 1;
    lens->setVisible(isOpen);
    // Returns before the shape is touched, so the circle never gets a radius of 1 or less.
    if (!isOpen) return;
    circle->setCircle(radius);
    // Fits the texture's width to the diameter: for a radius of 60 and a width of 240 the scale is
    // 0.5.
    double scale = 2 * radius / lens->size().x;
    lens->setScale({scale, scale});
}
