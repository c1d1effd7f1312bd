// The picture of a tesla's aiming mark. It gets narrower as the charge grows, and shows a sign once the shot
// is ready.
#pragma once
#include "content/weapons/tesla/TeslaPolarFx.h"
#include "engine/scene/Tween.h"

class Particles;

class TeslaReticlePolarFx : public TeslaPolarFx {
    NODE(TeslaReticlePolarFx, TeslaPolarFx)
public:
    void setActive(bool active);
    void show(double charge, bool perfect, double flash, double power, double dt); // call this in each step
    void enablePerfectTiming(bool enabled);
    void shoot();
    void setRemainingQuickshots(int amount);
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    using Node2D::show;
    void showQuickshot();
    Sprite *perfectTiming = nullptr, *perfectTimeRing = nullptr, *ready = nullptr, *quickShotRing = nullptr;
    Node2D* quickShotRotator = nullptr;
    Particles* particles = nullptr;
    int remainingQuickshots = 0;
    bool active = false, perfectEnabled = false;
    Weak<Tween> growth;
};

// Forks of lightning. They are one picture, which is turned and mirrored at random many times a second, so
// that it flickers.
class ReticlePolarForks : public Sprite {
    NODE(ReticlePolarForks, Sprite)
public:
    double size = 0.4;
    void frame(double dt) override;

private:
    double sinceTurn = 1;
};
