// The open tiles of the mine, joined to their open neighbours: ways home, and for drones. It only grows; a
// new mine takes a new one. Tiles are registered by their cell and asked for by their place in pixels.
#pragma once
#include "engine/math/AStar.h"
#include "engine/math/Hash.h"
#include <optional>

class Pathfinding {
public:
    static Vec2 positionOf(Vec2i coord); // as findPath wants it

    void add_point_in_coord(Vec2i coord);
    void try_connect_coord(Vec2i source, Vec2i dest); // once both are open
    // Both ends in it; empty if they are not connected, none if one of them is not open.
    std::optional<std::vector<Vec2>> findPath(Vec2 from, Vec2 to) const;
    void cleanup();

private:
    std::optional<AStar::Id> pointAt(Vec2 position) const;

    AStar pathfinder;
    std::unordered_map<Vec2i, AStar::Id> pointIdsByCoord;
};
