// The cistern with the artillery on its roof. The cases of all its machine guns fly out of one emitter.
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
