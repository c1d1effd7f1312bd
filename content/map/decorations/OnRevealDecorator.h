// Adds plants to an open place that was hidden in the rock, when it is found.
#pragma once
#include "content/map/Map.h"

class OnRevealDecorator : public Node, public TileRevealedListener {
    NODE(OnRevealDecorator, Node)
public:
    void addCell(Vec2i cell) { cells.push_back(cell); }
    void tileRevealed(Vec2i coord) override;

private:
    void decorate(Vec2i coord);
    std::vector<Vec2i> cells;
};
