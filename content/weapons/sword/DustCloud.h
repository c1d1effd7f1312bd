// Short effects that play once and end.
#pragma once
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"

class DustCloud : public AnimatedSprite {
    NODE(DustCloud, AnimatedSprite)
public:
    // Read once, in onReady(), so it must be set before then; a later change has no effect on the
    // picture.
    bool flip = false;
    void onReady() override;
};

class ReflectionParticles : public Particles {
    NODE(ReflectionParticles, Particles)
public:
    void onReady() override;
};
