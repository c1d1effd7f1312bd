// One drop of a `SlimeBurst`: it flies, and splashes where it comes down.
#pragma once
#include "engine/physics/RigidBody.h"
#include "systems/style/Style.h"

class Sprite;

class SlimeExplosionDebris : public RigidBody, public PaletteListener {
    NODE(SlimeExplosionDebris, RigidBody)
public:
    static constexpr double LONGEST_LIFE_SECONDS = 2;
    Colour styleColor;
    double lifetime = LONGEST_LIFE_SECONDS; // seconds left
    double ground = 2;                      // the y at which it splashes, in its parent's coordinates

    void updateStyleColor() override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void splash();
    Sprite* drip = nullptr;
    Vec2 lastPosition;
    bool landed = false;
};
