// A picture of one kind of ore around a corner where four cells of the mine meet. It is drawn only over those
// of the four that contain this ore. This needs no mask, so all edges share one material and one draw call.
#pragma once
#include "engine/render/Sprite.h"

class OreEdge : public Sprite {
    NODE(OreEdge, Sprite)
public:
    // The cells of a corner, in the order of the bits of Corner::layout.
    static constexpr Vec2i CELLS[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    int quarters = 0; // bits of the cells that contain this ore

    void draw(Canvas& canvas) const override;
};
