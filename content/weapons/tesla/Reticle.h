// The mark of a tesla: it is led over the field, grows heavy as the charge rises, and shows when a shot is
// ready. Its picture lies over all that stands in the world.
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
    Vec2 currentMoveDirection; // at most 1 long

    void init(const std::string& teamId, bool showcaseMode);
    bool isActive() const { return active; }
    void activate(int deviceId, int quickshots);
    void deactivate();
    void hideMark();                                  // at once, until somebody leads it again
    void move(Vec2 way, double dt, Vec2 mouseGlobal); // the pointer in the world, or zero
    void hear(Vec2 place);                            // where somebody else leads it
    void glide(double dt);                            // there
    void shoot();
    void setPerfect(bool enabled, bool now);
    void setRemainingQuickshots(int amount);

    Vec2 getShotPosition() const;
    Hittable* getAutoaimTarget() const; // none without that upgrade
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
    Weak<TeslaReticlePolarFx> polarFx; // once it has been active
};
