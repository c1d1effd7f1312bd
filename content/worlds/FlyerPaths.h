// Where flying monsters come from and hover: the marks below it, sorted by the beginning of their names. They
// travel between peers by their numbers.
#pragma once
#include "content/worlds/Occupant.h"
#include "engine/scene/Node2D.h"
#include <map>

class FlyerPaths : public Node2D {
    NODE(FlyerPaths, Node2D)
public:
    using Text = std::string_view;
    // Sides: left, right, center, left_low, right_low, left_high, right_high.
    Node2D* getRandomPoint(Text side) const; // one with the fewest monsters
    Node2D* assignRandomPoint(Text side, Occupant* monster);
    int getPointIndex(const Node2D* point, Text side) const; // -1: it is none of them
    Node2D* getPoint(int index, Text side) const;
    Node2D* getMarkerFromPoint(Vec2 position, Text side) const;
    void assignPointOccupation(Node2D* point, Occupant* monster); // until its move ends
    void freePointOccupation(const Node2D* point, Occupant* monster);

    Node2D* getSpawn(Text spawnType) const; // "fly_top_center"; a free one if it soon finds any

    void onBuilt() override;

private:
    using Marks = std::map<std::string, std::vector<Node2D*>, std::less<>>;
    static const std::vector<Node2D*>& of(const Marks& marks, Text name);
    Marks flyerMovePoints, flyerSpawnPoints;
    std::map<const Node2D*, Occupants> pointOccupations;
    std::vector<std::pair<Weak<Occupant>, Connection>> releases; // one for each monster on its way
};
