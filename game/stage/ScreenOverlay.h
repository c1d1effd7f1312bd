// The black screen between two stages. It covers everything, but lets all input through.
#pragma once
#include "engine/render/Drawn.h"

class ScreenOverlay : public Drawn {
    NODE(ScreenOverlay, Drawn)
public:
    Colour colour{0, 0, 0};
    void draw(Canvas& canvas) const override;
};
