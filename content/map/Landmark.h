// What stands in the mine and takes up cells of it: chambers and caves. It lies hidden until one of them is
// found.
//   map->addLandmark(coord, landmark);
#pragma once
#include "content/map/Map.h"

class Carryable;

class Landmark : public Node2D, public TileRevealedListener {
    NODE(Landmark, Node2D)
public:
    Vec2i coord;                   // the upper left corner of its area; not always a cell of its own
    std::vector<Vec2i> tileCoords; // its cells, counted from there

    virtual void place(Vec2i at);
    virtual bool isRevealed() const = 0;

protected:
    void freeParts(std::initializer_list<const char*> names); // those that are still there
    // Into the hands of that player's Tarrow. If it has just left, the find lies there for anybody.
    Carryable* handOut(const std::string& dropType, Vec2 from, const std::string& playerId);
    static std::vector<Vec2i> cellsFrom(const Value& saved); // a list or its text
};
