// Light that runs over gadgets and other finds now and then, so that players notice them from afar.
#pragma once
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Task.h"

class DropFlash : public AnimatedSprite {
    NODE(DropFlash, AnimatedSprite)
public:
    void onReady() override;

private:
    Task flash();
};
