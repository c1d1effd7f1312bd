// The places where flying monsters start and hover: this node's children, grouped by the beginning of their
// names. Peers refer to them by their index.
#pragma once
#include "content/worlds/Occupant.h"
#include "engine/scene/Node2D.h"
#include <map>

class FlyerPaths : public Node2D {
    NODE(FlyerPaths, Node2D)
public:
    using Text = std::string_view;
    // `side` is left, right, center, left_low, right_low, left_high or right_high.
    Node2D* getRandomPoint(Text side) const; // one of the points with the fewest monsters
    Node2D* assignRandomPoint(Text side, Occupant* monster);
    int getPointIndex(const Node2D* point, Text side) const; // -1 if the point isn't on this side
    Node2D* getPoint(int index, Text side) const;
    Node2D* getMarkerFromPoint(Vec2 position, Text side) const;
    void assignPointOccupation(Node2D* point, Occupant* monster); // until the monster has finished its move
    void freePointOccupation(const Node2D* point, Occupant* monster);

    // `spawnType` is a name such as "fly_top_center". Prefers a free place.
    Node2D* getSpawn(Text spawnType) const;

    void onBuilt() override;

private:
    using Marks = std::map<std::string, std::vector<Node2D*>, std::less<>>;
    static const std::vector<Node2D*>& of(const Marks& marks, Text name);
    Marks flyerMovePoints, flyerSpawnPoints;
    std::map<const Node2D*, Occupants> pointOccupations;
    std::vector<std::pair<Weak<Occupant>, Connection>> releases; // one for each monster that is moving
};
