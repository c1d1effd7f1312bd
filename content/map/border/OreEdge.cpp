/*
 * Draws a frame in quarters and skips those whose bit is unset: 5 gives the upper left and lower
 * right.
 */
#include "content/map/border/OreEdge.h"
#include "engine/render/Canvas.h"

REGISTER(OreEdge, c) {}

void OreEdge::draw(Canvas& canvas) const {
    Vec2 half = size() / 2, frame = Vec2(cell()) * size();
    for (size_t i = 0; i < std::size(CELLS); ++i) {
        if (!(quarters & 1 << i)) continue;
        Vec2 inside = Vec2(CELLS[i]) * half;
        canvas.picture(texture(), {extent()->position + inside, half}, {frame + inside, half});
    }
}
