// What stands in the mine and takes up cells of it: chambers and caves. It lies hidden until one of them is
// found.
//   map->addLandmark(coord, landmark);
#pragma once
#include "content/map/Map.h"
#include "engine/render/Material.h"

class Landmark : public Node2D, public TileRevealedListener {
    NODE(Landmark, Node2D)
public:
    Vec2i coord;                   // the upper left corner of its area; not always a cell of its own
    std::vector<Vec2i> tileCoords; // its cells, counted from there

    virtual void place(Vec2i at);
    virtual bool isRevealed() const = 0;

protected:
    static void wear(Node& part, const Shared<Material>& look); // all its pictures
    void freeParts(std::initializer_list<const char*> names);   // those that are still there
};
