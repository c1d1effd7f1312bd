// A small light of the cobalt bomb: it plays its animation and ends.
#pragma once
#include "engine/render/AnimatedSprite.h"

class CobaltEffect : public AnimatedSprite {
    NODE(CobaltEffect, AnimatedSprite)
public:
    bool turned = false; // rotated at random, so that no two look alike
    void onReady() override;
};
