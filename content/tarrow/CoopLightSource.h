// The glow around each Tarrow by which players find one another in the dark. It is smaller inside the Kolv.
#pragma once
#include "content/tarrow/CoopLight.h"
#include "engine/render/Sprite.h"

class Tarrow;
class TarrowLight;

class CoopLightSource : public Sprite, public CoopLight {
    NODE(CoopLightSource, Sprite)
public:
    TarrowLight* light = nullptr; // the lamp whose flicker it copies
    void setGlow(double share) override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    Tarrow* tarrow = nullptr;
    double factor = 0.3;
};
