// A shot that follows a curve, which its monster sets.
//   parent()->add(shot);
//   shot->start(curve, Easing::Quad, Way::In);
#pragma once
#include "content/monster/MonsterProjectile.h"
#include "engine/math/Curve.h"
#include "engine/scene/Tween.h"

class PathProjectile : public MonsterProjectile {
    NODE(PathProjectile, MonsterProjectile)
public:
    void start(Curve path, Easing transition = Easing::Linear, Way easing = Way::InOut);
    double pathProgress = 0; // pixels along the curve
    Vec2 direction;

    void kolvAbsorbsDamage() override;
    void deactivate() override;
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    void turnBack() override;

private:
    void travel(Curve way, Easing transition, Way easing, void (PathProjectile::*end)());
    void arrive();
    Curve path;
    Weak<Tween> tween;
};
