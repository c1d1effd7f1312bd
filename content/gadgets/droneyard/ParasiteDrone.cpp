/*
 * Moves a drone through patrol, dive and grip. Until it latches, each physics step picks a goal
 * for the base class's fly(); afterwards the drone copies its monster's position instead of
 * flying. The grip multiplies a factor into the monster's damage, so a grip on a living monster
 * has to end through letGo(), which divides it out again.
 */
#include "content/gadgets/droneyard/ParasiteDrone.h"
#include "content/monster/Monster.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Path.h"
#include "engine/scene/Program.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(ParasiteDrone, c) {}

namespace {
constexpr double SPEED = 450, ACCELERATION = 6, LATCHING_DISTANCE = 5;
// The drone aims at a point behind the monster, at this many times its distance, as it would slow down near
// its goal.
constexpr double DIVE_FACTOR = 10;
} // namespace

void ParasiteDrone::onReady() {
    Super::onReady();
    if (path) progress = Program::current->random.real(0, path->curve->length());
}
double ParasiteDrone::strength() const {
    return Data->ofOr(teamId, ".droneyard.battledronestrength", 0).real() * (1 + buff);
}

void ParasiteDrone::assignTarget(Monster* monster) {
    target = monster;
    sprite->play("quick");
}
void ParasiteDrone::returnToOrigin() {
    // Has to clear the target, or physicsStep() would overwrite the way home with the monster's
    // position.
    letGo();
    Super::returnToOrigin();
}

void ParasiteDrone::physicsStep(double dt) {
    // targetReached stays set, so a clinging drone is freed on the next line, while one that was
    // still diving patrols again.
    if (target && target->dead) target = nullptr;
    if (targetReached) return target ? hold() : free();
    cooldown -= dt;
    if (target) {
        Vec2 ahead = target->getCenter() - position();
        // A monster 20 pixels away puts the goal 220 pixels away, so fly() aims for 220 pixels a
        // second instead of 20.
        goalPos = target->getCenter() + ahead * DIVE_FACTOR;
        if (ahead.length() < LATCHING_DISTANCE) return cling();
    } else if (!returning && cooldown <= 0)
        patrol(dt);
    fly(SPEED, ACCELERATION, dt);
    if (isHome()) free();
}

void ParasiteDrone::patrol(double dt) {
    if (!path) return;
    sprite->ensure("idle");
    // At least 1, as fmod by zero would turn the progress into NaN.
    double all = std::max(1.0, path->curve->length());
    progress = std::fmod(progress + dt * SPEED / 2 * Program::current->random.real(0.4, 2), all);
    goalPos = path->toGlobal(path->curve->at(progress));
}

// ---- on its monster ----

void ParasiteDrone::cling() {
    targetReached = true;
    sprite->setSpeed(0.2);
    setRotation(Program::current->random.real(-0.5, 0.5));
    child<Sound>("LatchSound")->startSound();
    if (!Network->isServer()) return;
    // Stored, so that letGo() divides by exactly this factor even if strength() has changed since.
    // With a strength of 0.25 it is 1.25.
    worsened = 1 + strength();
    target->damageTaken *= worsened;
}
void ParasiteDrone::hold() {
    setPosition(target->getCenter());
    if (Network->isServer()) target->hit("droneyardparasites", 0, strength() * target->fullStunAt, true);
}
void ParasiteDrone::letGo() {
    // Before latching, and on clients, the factor is still 1 and the division changes nothing.
    if (target) target->damageTaken /= worsened;
    worsened = 1;
    target = nullptr;
    targetReached = false;
    sprite->setSpeed(1);
    setRotation(0);
}
