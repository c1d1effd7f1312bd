// The glow around a Tarrow with a buff. It also lights up the mine.
#pragma once
#include "engine/render/AnimatedSprite.h"

class TarrowBuffed : public AnimatedSprite {
    NODE(TarrowBuffed, AnimatedSprite)
public:
    void onReady() override;
};
