// Base of chambers and caves: things in the mine that occupy cells. They stay hidden until one of these cells
// is found.
//   map->addLandmark(coord, landmark);
#pragma once
#include "content/map/Map.h"
#include "engine/render/Material.h"

class Landmark : public Node2D, public TileRevealedListener {
    NODE(Landmark, Node2D)
public:
    Vec2i coord;                   // upper left corner of its area; needn't be one of its cells
    std::vector<Vec2i> tileCoords; // the cells that it occupies, relative to `coord`

    virtual void place(Vec2i at);
    virtual bool isRevealed() const = 0;

protected:
    // Gives `part` and all pictures below it in the tree this material.
    static void wear(Node& part, const Shared<Material>& look);
    void freeParts(std::initializer_list<const char*> names); // ignores parts that don't exist any more
};
