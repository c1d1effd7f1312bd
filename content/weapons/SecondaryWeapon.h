// A gadget that rides over the surface of its Kolv and fights by itself: during a wave, while a player of its
// team sits in a station, and with an upgrade even without one. Derived classes choose targets and fight:
//
//   void Cannon::fight(double dt) {
//       if (!target) setTarget(nearest([](auto& monster) { return monster.canBeHit(); }));
//       if (target && turnTo(target->getCenter(), speed * dt)) shoot();
//   }
//
// Only the host starts it and chooses its targets. A StateSynchronizer in its scene tells the other peers,
// whose copies then make up for the delay.
#pragma once
#include "content/kolv/Foes.h"
#include "content/kolv/Mounted.h"
#include "content/shared/PathProbe.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class SecondaryWeapon : public Node2D, public Owned, public Mounted, public Saveable {
    NODE(SecondaryWeapon, Node2D)
public:
    std::string techId; // prefix of its properties: "team1.autocannon.autonomy"
    bool active = false, firing = false;
    virtual void start() {}
    virtual void stop() {}
    virtual void fight(double /*dt*/) {} // called in each step of a fight
    bool fights() const;                 // whether it may fight now

    Weak<Hittable> target;
    void setTarget(Hittable* next);
    // The monster for which it has to turn least. Of monsters in nearly the same direction it chooses the
    // nearer one.
    Hittable* nearest(const std::function<bool(const Hittable&)>& isMeant) const;
    // Turns to a place by moving along the rail, by at most the given share of it. True once it points there.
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
    void ask(); // called on the host by a client, which measures how long the answer takes
    void answer();

    bool hostFights = false;
    uint32_t hostsFoe = 0; // UID of the host's target; that monster may not exist here yet
    // Seconds since it last asked the host; delays of the last two answers.
    double sinceAsked = 1e3, way = 0, lastWay = 0;
    double missed = 0; // seconds of the fight that this copy has missed
};
