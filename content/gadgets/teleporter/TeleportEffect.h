// The flash in which somebody arrives from elsewhere.
#pragma once
#include "engine/render/AnimatedSprite.h"

class TeleportEffect : public AnimatedSprite {
    NODE(TeleportEffect, AnimatedSprite)
public:
    void onReady() override;
};
