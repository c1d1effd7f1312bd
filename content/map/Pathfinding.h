// Finds paths through the open cells of the mine, for ways home and for drones. Cells are never removed,
// except by `cleanup`, which removes all of them for a new mine. Cells are registered by their coordinates;
// paths are requested by positions in pixels.
#pragma once
#include "engine/math/AStar.h"
#include "engine/math/Hash.h"
#include <optional>

class Pathfinding {
public:
    static Vec2 positionOf(Vec2i coord); // a cell's position for findPath

    void addPointInCoord(Vec2i coord);
    void tryConnectCoord(Vec2i source, Vec2i dest); // connects two cells if both are open
    // The path, including both ends. Empty if they aren't connected; none if one of them isn't open.
    std::optional<std::vector<Vec2>> findPath(Vec2 from, Vec2 to) const;
    void cleanup();

private:
    std::optional<AStar::Id> pointAt(Vec2 position) const;

    AStar pathfinder;
    std::unordered_map<Vec2i, AStar::Id> pointIdsByCoord;
};
