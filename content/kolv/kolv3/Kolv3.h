// The third Kolv: a cistern with artillery on its roof. The empty cases of all its machine guns come from one
// emitter.
#pragma once
#include "content/kolv/Kolv.h"

class FlakGunParticles;

class Kolv3 : public Kolv {
    NODE(Kolv3, Kolv)
public:
    void onBuilt() override;
    void frame(double dt) override;

private:
    FlakGunParticles* cases = nullptr;
};
