// A gadget that rides over the surface of its Kolv and fights by itself, unless a player steers it: in a
// wave, as long as somebody of its team sits in a chair. Each kind says what it is after, and how it fights:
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
    bool playerControlled = false;
    int playerControlledDeviceId = -1;
    Vec2 move;
    bool firing = false;
    double currentSpeed = 0, acceleration = 0; // for the gadgets' own movement

    // ---- on its own ----
    bool active = false;
    virtual void start() {}
    virtual void stop() {}
    virtual void fight(double /*dt*/) {} // in each step between the two
    bool fights() const;                 // may it?

    Weak<Hittable> target;
    void setTarget(Hittable* next);
    // The one that it has to turn least for; of several, one of the nearest.
    Hittable* nearest(const std::function<bool(const Hittable&)>& isMeant) const;
    // Along the rail until it points there, by at most that share of it. True: it does.
    bool turnTo(Vec2 point, double most);

    // ---- by a player ----
    void inputs(Vec2 moveValue, double fireValue, double /*special*/ = 0, Vec2 /*mouseGlobal*/ = {}) {
        firing = fireValue > 0;
        move = moveValue;
    }
    void setPlayerControlled(int deviceId) {
        playerControlledDeviceId = deviceId;
        playerControlled = true;
    }

    void init(CupolaPath* path) override;
    void remove() override;
    void keep(SaveRecord& save) override;
    void physicsStep(double dt) override;

protected:
    Weak<PathProbe> pathProbe;

private:
    void switchOver();
    void followHost(double dt);
    void ask(); // how long a packet takes
    void answer();

    bool hostFights = false;
    uint32_t hostsFoe = 0;                         // a client may hear of it before it sees it
    double sinceAsked = 1e3, way = 0, lastWay = 0; // seconds: of the last two packets
    double missed = 0;                             // seconds of the fight
};
