// Ore of one kind that reaches over a corner of the mine's cells. Cells that hold something else stay free of
// it: their quarters aren't drawn. So all edges share the sprites' material, and one draw call shows them.
#pragma once
#include "engine/render/Sprite.h"

class OreEdge : public Sprite {
    NODE(OreEdge, Sprite)
public:
    // The cells of a corner in the order of their bits, which is that of Corner::layout.
    static constexpr Vec2i CELLS[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    int quarters = 0; // the cells that hold this ore

    void draw(Canvas& canvas) const override;
};
