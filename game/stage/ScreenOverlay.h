// The black sheet between two stages. It lies over everything and takes no input.
#pragma once
#include "engine/render/Drawn.h"

class ScreenOverlay : public Drawn {
    NODE(ScreenOverlay, Drawn)
public:
    Colour colour{0, 0, 0};
    void draw(Canvas& canvas) const override;
};
