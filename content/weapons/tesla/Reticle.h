// The aiming mark of a tesla. The player steers it over the field. It gets slower near full charge, and shows
// when a shot is ready. It is drawn in front of everything in the world.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Area;
class ArcGroupFollow;
class TeslaReticlePolarFx;
class TeslaThunder;
struct Hittable;

class Reticle : public Node2D {
    NODE(Reticle, Node2D)
public:
    double shotCharge = 0; // 0 to 1
    bool isCharging = false;
    Vec2 currentMoveDirection; // length: at most 1

    void init(const std::string& teamId, bool showcaseMode);
    bool isActive() const { return active; }
    void activate(int deviceId, int quickshots);
    void deactivate();
    void hideMark(); // hides it at once, until a player fights again
    // mouseGlobal: the pointer's place in the world; zero if the player doesn't aim with the mouse
    void move(Vec2 way, double dt, Vec2 mouseGlobal);
    void hear(Vec2 place); // sets the position that another peer has sent
    void glide(double dt); // moves the mark smoothly to the position that was sent
    void shoot();
    void setPerfect(bool enabled, bool now);
    void setRemainingQuickshots(int amount);

    Vec2 getShotPosition() const;
    Hittable* getAutoaimTarget() const; // none without the upgrade
    TeslaThunder* getClosestOverlappingOrb() const;

    void onBuilt() override;
    void onLeave() override;
    void physicsStep(double dt) override;

private:
    void setAutoaim(bool on);
    void setMaxSpeed(double value) { maxSpeed = value; }
    void setAcceleration(double value) { acceleration = value; }
    void setFriction(double value) { friction = value; }
    void showMark(double dt);
    void turnArcs(double dt);

    std::string teamId;
    bool showcaseMode = false, active = false, isPerfect = false;
    int deviceId = 0;
    Vec2 heard;
    double maxSpeed = 0, acceleration = 0, friction = 0, phase = 0, flash = 0;
    Area* autoAimArea = nullptr;
    Node2D *inner = nullptr, *outer = nullptr;
    Weak<TeslaReticlePolarFx> polarFx; // created when it is first used
};
