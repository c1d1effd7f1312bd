// Light that runs over a find now and then, so that players notice it from afar.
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
