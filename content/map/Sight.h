// How far one sees into the rock from where it is open. A child of the map: once that changes, a look runs
// down through the mine and shows what is new.
#pragma once
#include "engine/math/Vec2.h"
#include "engine/scene/Node.h"

class Map;

class Sight : public Node {
    NODE(Sight, Node)
public:
    void onReady() override;
    void frame(double dt) override;

private:
    Map& map() const;
    void setDistance(int cells, int before);
    std::vector<Vec2i> waiting; // open cells from which to look anew, the deepest first
};
