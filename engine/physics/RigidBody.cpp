/*
 * Holds the motion and the sleep and freeze state of a rigid body, and tells the Space when one of
 * them changes. Velocity, spin and impulses all pass through move(), which decides whether a
 * sleeping body wakes. Changes of mass, inertia, rotation lock or freezing are reported with
 * kindChanged, but only while the body is present; before that the fields just keep the values.
 */
#include "engine/physics/RigidBody.h"
#include "engine/physics/Space.h"
#include <algorithm>

namespace {
// Pixels and radians a second. A smaller change of speed doesn't wake a sleeping body: otherwise code that
// corrects the speed a little each step would keep the body awake.
constexpr double WAKING_SPEED = 0.4, WAKING_SPIN = 0.05;
} // namespace

REGISTER(RigidBody, c) {
    c.field("mass", &RigidBody::mass, &RigidBody::setMass)
        .field("inertia", &RigidBody::givenInertia, &RigidBody::setInertia)
        .field("gravityScale", &RigidBody::gravityScale)
        .field("linearDamping", &RigidBody::linearDamping)
        .field("angularDamping", &RigidBody::angularDamping)
        .field("rotationLocked", &RigidBody::isRotationLocked, &RigidBody::setRotationLocked)
        .field("frozenKind", &RigidBody::frozenKind, &RigidBody::setFrozenKind)
        .field("frozen", &RigidBody::isFrozen, &RigidBody::setFrozen)
        .field("velocity", &RigidBody::velocity, &RigidBody::setVelocity)
        .field("spin", &RigidBody::spin, &RigidBody::setSpin)
        .field("maySleep", &RigidBody::maySleep, &RigidBody::setMaySleep)
        .field("reportsTouches", &RigidBody::reportsTouches, &RigidBody::setReportsTouches);
}

// ---- motion ----

void RigidBody::move(Vec2 velocity, double spin) {
    if (!velocity.isFinite() || !std::isfinite(spin)) return;
    if (asleep && !frozen) {
        // Both must be small for the call to be dropped: a velocity of 0.3 with spin 0 leaves the
        // body asleep, with spin 0.1 it wakes.
        if (velocity.length() < WAKING_SPEED && std::fabs(spin) < WAKING_SPIN) return;
        wake();
    }
    speed = velocity, turning = spin;
}
void RigidBody::setVelocity(Vec2 velocity) { move(velocity, turning); }
void RigidBody::setSpin(double spin) { move(speed, spin); }
void RigidBody::impulse(Vec2 impulse) {
    // A frozen body ignores impulses, though setVelocity still stores a speed for its release.
    if (!frozen) move(speed + impulse / ownMass, turning);
}
void RigidBody::torqueImpulse(double torque) {
    if (frozen) return;
    // Without a known inertia the division is impossible, so the torque is summed up until there
    // is one.
    if (inertia() > 0)
        move(speed, turning + torque / inertia());
    else
        torqueWaiting += torque;
}

void RigidBody::setMass(double mass) {
    // The mass must stay above 0, as impulse() divides by it.
    if (mass <= 0 || mass == ownMass) return;
    // Inertia from the shapes grows in proportion to mass: from mass 2 to 6 it triples. An inertia
    // that was set is left as it is.
    shapeInertia *= mass / ownMass;
    ownMass = mass;
    if (present()) present()->space.kindChanged(*present());
}
double RigidBody::inertia() const { return wantedInertia > 0 ? wantedInertia : shapeInertia; }
void RigidBody::setInertia(double inertia) {
    wantedInertia = inertia;
    if (present()) present()->space.kindChanged(*present());
}
void RigidBody::setRotationLocked(bool locked) {
    if (std::exchange(upright, locked) != locked && present()) present()->space.kindChanged(*present());
}

// ---- frozen, asleep ----

void RigidBody::setFrozen(bool on) {
    if (std::exchange(frozen, on) == on) return;
    // Only freezing clears the motion. Releasing keeps it, so a velocity set in the meantime takes
    // effect.
    if (on) speed = {}, turning = 0;
    asleep = false;
    tellSleep();
    if (!present()) return;
    present()->space.kindChanged(*present());
    if (on) present()->space.spotChanged(*present()); // a frozen body moves with its parent
}
void RigidBody::setFrozenKind(Frozen kind) {
    if (std::exchange(kindOfFreeze, kind) != kind && frozen && present())
        present()->space.kindChanged(*present());
}

void RigidBody::wake() {
    // The state must change before tellSleep(), which compares it with what was last told.
    asleep = false, stirred = true;
    if (present()) present()->space.solver.stir();
    tellSleep();
}
void RigidBody::tellSleep() {
    // `toldAsleep` is updated before the call, so onSleepChanged() runs once per change, even if
    // it leads back here.
    if (std::exchange(toldAsleep, asleep) != asleep) onSleepChanged();
}
void RigidBody::setMaySleep(bool may) {
    if (std::exchange(sleeps, may) == may) return;
    if (!may) wake();
    if (present()) present()->space.solver.letSleep(*present());
}

// ---- touch ----

void RigidBody::setReportsTouches(bool on) {
    // Only switching from off to on stirs the solver; repeating the call does nothing.
    if (!std::exchange(reports, on) && on && present()) present()->space.solver.stir();
}
std::vector<Contact> RigidBody::contacts() const {
    return present() ? present()->space.contacts(*present()) : std::vector<Contact>();
}
std::vector<Body*> RigidBody::touching() const {
    std::vector<Body*> bodies;
    // A body resting on another with two contacts appears once, at the place of its first contact.
    for (auto& contact : contacts())
        if (std::ranges::find(bodies, contact.other) == bodies.end()) bodies.push_back(contact.other);
    return bodies;
}
