// The flash in which a player disappears or arrives. It ends by itself.
#pragma once
#include "engine/render/AnimatedSprite.h"

class TeleportEffect : public AnimatedSprite {
    NODE(TeleportEffect, AnimatedSprite)
public:
    void onReady() override;
};
