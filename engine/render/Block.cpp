/*
 * Draws a rectangle in one colour, filling exactly what extent reports.
 */
#include "engine/render/Block.h"
#include "engine/render/Canvas.h"

REGISTER(Block, c) {
    c.field("size", &Block::size).field("colour", &Block::colour).field("centred", &Block::centred);
}

void Block::draw(Canvas& canvas) const { canvas.rect(*extent(), colour); }
