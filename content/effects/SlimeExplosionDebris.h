// A blob that flies out of something slimy and splashes where it comes down.
//   blob->styleColor = SLIME, blob->setPosition(at), blob->impulse({20, -90});
//   parent()->add(blob);
#pragma once
#include "engine/physics/RigidBody.h"
#include "game/Listeners.h"
#include "systems/style/Style.h"

class Sprite;

class SlimeExplosionDebris : public RigidBody, public PaletteListener, public PauseListener {
    NODE(SlimeExplosionDebris, RigidBody)
public:
    Colour styleColor = Colour::fromHex("#208928");
    double lifetime = 0; // seconds left

    void updateStyleColor() override;
    void pauseChanged() override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    Sprite* drip = nullptr;
    double groundLine = 0;
    Vec2 lastPosition, keptVelocity;
    double keptSpin = 0;
};
