// A body that the physics moves: it falls, bounces, tumbles and comes to rest.
//   drop->impulse({0, -60});                  up, at 60 pixels a second for a mass of 1
//   drop->touched.connect(this, &Drop::bump); drop->setReportsTouches(true);
#pragma once
#include "engine/physics/Body.h"
#include <vector>

class Area;

struct Contact {
    Body* other;
    Vec2 point, normal; // the normal points from `other` to this body
};

class RigidBody : public Body {
    NODE(RigidBody, Body)
public:
    Kind kind() const override { return Kind::Rigid; }

    // ---- motion: pixels, radians and seconds ----
    Vec2 velocity() const override { return speed; }
    double spin() const { return turning; }
    void setVelocity(Vec2 velocity);
    void setSpin(double spin);
    void impulse(Vec2 impulse); // changes the velocity by impulse / mass, also before it is in the tree
    void torqueImpulse(double torque);            // changes the spin by torque / inertia
    void force(Vec2 force) { forceNow += force; } // acts only during the next step
    void torque(double torque) { torqueNow += torque; }
    Vec2 lastingForce;
    double lastingTorque = 0;

    double mass() const { return ownMass; }
    void setMass(double mass);
    double inertia() const; // mass times square pixels; follows from the shapes unless it was set
    void setInertia(double inertia);
    double gravityScale = 1;
    double linearDamping = 0, angularDamping = 0; // 1: slows down to a third in a second
    bool isRotationLocked() const { return upright; }
    void setRotationLocked(bool locked);

    // ---- frozen: forces don't move the body, but rays and areas still find it ----
    // A velocity that is set meanwhile takes effect when the body is released.
    enum class Frozen : uint8_t { Still, Moved }; // Moved: pushes others when code moves it
    bool isFrozen() const { return frozen; }
    void setFrozen(bool frozen);
    Frozen frozenKind() const { return kindOfFreeze; }
    void setFrozenKind(Frozen kind);

    // ---- sleep: a body at rest costs no time until something touches it ----
    bool isAsleep() const { return asleep; }
    void wake();
    bool maySleep() const { return sleeps; }
    void setMaySleep(bool may); // false also wakes it

    // ---- touch ----
    Signal<Body*> touched; // for each body that it begins to touch; needs setReportsTouches(true)
    bool reportsTouches() const { return reports; }
    void setReportsTouches(bool on);
    // Velocity before the last step, to tell how hard the body has hit something.
    Vec2 velocityBefore() const { return speedBefore; }
    std::vector<Contact> contacts() const; // contacts of the last step
    std::vector<Body*> touching() const;   // each body once, however many contacts it has

protected:
    // Called after each step of the physics while the body is awake; may change its place and velocity.
    virtual void onSolved() {}
    virtual void onSleepChanged() {} // called when it falls asleep or wakes up

private:
    friend class Solver;
    friend class Space;
    void move(Vec2 velocity, double spin);
    void tellSleep();
    double givenInertia() const { return wantedInertia; }

    Vec2 speed, speedBefore, forceNow;
    double turning = 0, torqueNow = 0, torqueWaiting = 0; // torqueWaiting: applied once the inertia is known
    double ownMass = 1, wantedInertia = 0, shapeInertia = 0;
    std::vector<uint64_t> touchedNow;
    Area* surroundings = nullptr; // the area whose gravity and damping count in the next step
    Frozen kindOfFreeze = Frozen::Still;
    bool frozen = false, asleep = false, toldAsleep = false, stirred = false, sleeps = true, upright = false,
         reports = false;
};
