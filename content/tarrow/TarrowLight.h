// The lamp of a Tarrow. It flickers a little, and is off above ground.
#pragma once
#include "engine/render/Sprite.h"

class LightLineOfSight;
class Tarrow;
class Tween;

class TarrowLight : public Sprite {
    NODE(TarrowLight, Sprite)
public:
    LightLineOfSight* bigLight = nullptr; // its light on the surrounding rock
    void kill();                          // switches it off for good
    double flickerValue() const;          // -1 to 1
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void shine(bool on);
    Tarrow* tarrow = nullptr;
    Weak<Tween> flicker;
};
