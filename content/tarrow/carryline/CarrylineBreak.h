// The effect of a breaking line: its end snaps back from the load.
#pragma once
#include "engine/render/AnimatedSprite.h"

class CarrylineBreak : public AnimatedSprite {
    NODE(CarrylineBreak, AnimatedSprite)
public:
    Vec2 target; // position in the world
    void onReady() override;
};
