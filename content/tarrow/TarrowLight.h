// The lamp that a Tarrow carries down the mine. It flickers a little and is out above ground.
#pragma once
#include "engine/render/Sprite.h"

class LightLineOfSight;
class Tarrow;
class Tween;

class TarrowLight : public Sprite {
    NODE(TarrowLight, Sprite)
public:
    LightLineOfSight* big_light = nullptr; // what it throws on the rock around
    void kill();                           // out for good
    double flickerValue() const;           // -1 to 1
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void shine(bool on);
    Tarrow* tarrow = nullptr;
    Weak<Tween> flicker;
};
