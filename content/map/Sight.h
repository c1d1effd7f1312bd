// The distance up to which rock is visible around open cells. When it changes, this child of the map goes
// through the mine from above and reveals the new cells.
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
    std::vector<Vec2i> waiting; // open cells whose surroundings still have to be revealed, the deepest first
};
