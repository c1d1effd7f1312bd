// A plain rectangle in the world: a bar of health, a shade over a room. The interface has its own.
#pragma once
#include "engine/render/Drawn.h"

class Block : public Drawn {
    NODE(Block, Drawn)
public:
    Vec2 size{16, 16};
    Colour colour;
    bool centred = true; // else its upper left corner stands at the position

    std::optional<Rect> extent() const override { return Rect(centred ? size / -2 : Vec2(), size); }
    void draw(Canvas& canvas) const override;
};
