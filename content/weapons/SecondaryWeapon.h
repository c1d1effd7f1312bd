// A gadget that rides over the surface of its Kolv and fights by itself: in a wave, as long as somebody of
// its team sits in a chair. Each kind says what it is after, and how it fights:
//
//   void Cannon::fight(double dt) {
//       if (!target) setTarget(nearest([](auto& monster) { return monster.canBeHit(); }));
//       if (target && turnTo(target->getCenter(), speed * dt)) shoot();
//   }
//
// The host alone wakes it and chooses its targets. A StateSynchronizer in its scene tells the others, whose
// copies then make up for the time that this took.
#pragma once
#include "content/kolv/Foes.h"
#include "content/kolv/Mounted.h"
#include "content/shared/PathProbe.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class SecondaryWeapon : public Node2D, public Owned, public Mounted, public Saveable {
    NODE(SecondaryWeapon, Node2D)
public:
    std::string techId; // its properties begin so: "team1.autocannon.autonomy"
    bool active = false, firing = false;
    virtual void start() {}
    virtual void stop() {}
    virtual void fight(double /*dt*/) {} // in each step between the two
    bool fights() const;                 // may it?

    Weak<Hittable> target;
    void setTarget(Hittable* next);
    // The monster that it has to turn least for. Between equal turns the nearer monster wins, roughly.
    Hittable* nearest(const std::function<bool(const Hittable&)>& isMeant) const;
    // Moves along the rail by at most that share of it. True once it points at the place.
    bool turnTo(Vec2 point, double most);

    void init(CupolaPath* path) override;
    void remove() override;
    void keep(SaveRecord& save) override;
    void physicsStep(double dt) override;

protected:
    Weak<PathProbe> pathProbe;

private:
    void switchOver();
    void followHost(double dt);
    void ask(); // the host answers at once: so a client measures how long packets take
    void answer();

    bool hostFights = false;
    uint32_t hostsFoe = 0;                         // the target's number: its monster may still be on its way
    double sinceAsked = 1e3, way = 0, lastWay = 0; // seconds: of the last two packets
    double missed = 0;                             // seconds of the fight
};
