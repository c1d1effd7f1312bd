// A rocket that turns toward its target, more sharply the nearer it is, and explodes at the first monster
// that it touches. Every peer moves its own copy; only the host's does damage.
#pragma once
#include "content/monster/Monster.h"
#include "game/Listeners.h"

class BulletSmoke;
class Sprite;

class Rocket : public Area, public LossListener {
    NODE(Rocket, Area)
public:
    static constexpr double MAX_LIFETIME = 20; // seconds
    Signal<> requestNewTarget;                 // emitted in each step without a target
    std::string teamId;
    int64_t UID = 0;
    Weak<Monster> target;
    double flyTime = 0, speed = 400;
    bool done = false;

    void onReady() override;
    void onLeave() override;
    void onGameLost() override;
    void physicsStep(double dt) override;

private:
    double value(std::string_view key) const;
    void waveChanged(bool isPresent);
    double steer(double dt); // turns toward the target; returns how far the rocket has unfolded, 0 to 1
    void touch();
    void explode(Area* touched); // `touched`: the monster; null in the air, where it does no damage
    void hurt(Area* touched);

    int stage = 1;
    Weak<BulletSmoke> smoke;
};
