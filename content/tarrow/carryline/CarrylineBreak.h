// The effect of a breaking line: its loose end snaps back from the lost load.
#pragma once
#include "engine/render/AnimatedSprite.h"

class CarrylineBreak : public AnimatedSprite {
    NODE(CarrylineBreak, AnimatedSprite)
public:
    Vec2 target; // the load's position in the world
    void onReady() override;
};
