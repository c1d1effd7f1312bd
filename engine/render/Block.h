// A plain rectangle in the world, such as a health bar. Interfaces use ColourRect.
#pragma once
#include "engine/render/Drawn.h"

class Block : public Drawn {
    NODE(Block, Drawn)
public:
    Vec2 size{16, 16};
    Colour colour;
    bool centred = true; // false: the position is the upper left corner

    std::optional<Rect> extent() const override { return Rect(centred ? size / -2 : Vec2(), size); }
    void draw(Canvas& canvas) const override;
};
