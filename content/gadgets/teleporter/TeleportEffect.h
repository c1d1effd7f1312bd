// The flash in which somebody goes elsewhere, or comes from there. It ends by itself.
#pragma once
#include "engine/render/AnimatedSprite.h"

class TeleportEffect : public AnimatedSprite {
    NODE(TeleportEffect, AnimatedSprite)
public:
    void onReady() override;
};
