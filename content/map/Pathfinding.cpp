/*
 * Keeps a graph with one point for each registered cell and searches it for paths. The table of
 * ids and the graph must change together, as lookups go from a position to a cell and from there
 * to its point. Both cells must be added before they are connected, since a connection to an
 * unknown cell is dropped.
 */
#include "content/map/Pathfinding.h"
#include "game/mine/TileCodes.h"
#include "systems/Const.h"
#include "systems/logger/Logger.h"

Vec2 Pathfinding::positionOf(Vec2i coord) { return Vec2(coord * TILE_SIZE) + CONST.TILE_OFFSET; }

void Pathfinding::addPointInCoord(Vec2i coord) {
    if (pointIdsByCoord.contains(coord)) return; // broken tiles may be reported twice
    AStar::Id id = pathfinder.nextId();
    pathfinder.add(id, positionOf(coord));
    pointIdsByCoord[coord] = id;
}

void Pathfinding::tryConnectCoord(Vec2i source, Vec2i dest) {
    auto a = pointIdsByCoord.find(source), b = pointIdsByCoord.find(dest);
    if (a != pointIdsByCoord.end() && b != pointIdsByCoord.end()) pathfinder.join(a->second, b->second);
}

std::optional<std::vector<Vec2>> Pathfinding::findPath(Vec2 from, Vec2 to) const {
    auto start = pointAt(from), goal = pointAt(to);
    if (!start) return {};
    if (!goal) {
        Logger->warn("cannot find path as destination coord is not within pathfinding map", "Map.findPath",
                     Dict{{"fromPos", from}, {"toPos", to}});
        return {};
    }
    return pathfinder.path(*start, *goal);
}

std::optional<AStar::Id> Pathfinding::pointAt(Vec2 position) const {
    Vec2i coord((position - CONST.TILE_OFFSET) / TILE_SIZE);
    auto found = pointIdsByCoord.find(coord);
    // The position must be exactly the one from positionOf; one pixel beside it gives no point.
    if (found == pointIdsByCoord.end() || positionOf(coord) != position) return {};
    return found->second;
}

void Pathfinding::cleanup() {
    pathfinder.clear();
    pointIdsByCoord.clear();
}
