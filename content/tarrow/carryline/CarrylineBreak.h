// A line lets go: its end snaps back from what it held.
#pragma once
#include "engine/render/AnimatedSprite.h"

class CarrylineBreak : public AnimatedSprite {
    NODE(CarrylineBreak, AnimatedSprite)
public:
    Vec2 target; // in the world
    void onReady() override;
};
