// Turns after its target, the sharper the nearer it is, and bursts at the first monster that it touches.
// Every peer flies it; the host hurts.
#pragma once
#include "content/monster/Monster.h"
#include "game/Listeners.h"

class BulletSmoke;
class Sprite;

class Rocket : public Area, public LossListener {
    NODE(Rocket, Area)
public:
    static constexpr double MAX_LIFETIME = 20; // seconds
    Signal<> request_new_target;               // in each step without a target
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
    double steer(double dt); // returns the share of its full speed
    void touch();
    void explode(Area* touched); // harmlessly in the air, once its time is up
    void hurt(Area* touched);

    int stage = 1;
    Weak<BulletSmoke> smoke;
};
