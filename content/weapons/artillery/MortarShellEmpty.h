// The empty shell of a fired grenade. It tumbles over the roof, lies there for a while and fades.
#pragma once
#include "engine/physics/RigidBody.h"
#include "systems/style/Style.h"

class AnimatedSprite;
class Timer;

class MortarShellEmpty : public RigidBody, public PaletteListener {
    NODE(MortarShellEmpty, RigidBody)
public:
    Colour styleColor = Colour::fromHex("#70aac8");
    int maxBounces = 10;
    Vec2 initialImpulse;

    void updateStyleColor() override;
    void onBuilt() override;
    void onReady() override;

private:
    void bounced();
    void startFading();
    void fade();

    AnimatedSprite* sprite = nullptr;
    Timer* fadeTimer = nullptr;
    int bounces = 0;
    bool fadeoutStarted = false;
};
