// The glow around a Tarrow that is quicker or stronger for a while; it lights up the mine as well.
#pragma once
#include "engine/render/AnimatedSprite.h"

class TarrowBuffed : public AnimatedSprite {
    NODE(TarrowBuffed, AnimatedSprite)
public:
    void onReady() override;
};
