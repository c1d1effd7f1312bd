/*
 * Keeps a graph of the surfaces on which goblins can move and answers questions about paths from
 * it. Callers reach the graph through `surfaces`, which first reads the mine again if the graph is
 * too old, so almost any question can trigger a rebuild. The numbers of surfaces, and the stored
 * ways from the holes, belong to one graph and mustn't be kept across a rebuild.
 */
#include "content/tarrow/tarrow4/goblins/GoblinNavigator.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include <algorithm>

namespace {
// Only destroyed tiles are reported, not new ones. So the mine is also read again now and then without a
// report.
constexpr int64_t REBUILD_THROTTLE_MS = 100, REBUILD_ANYWAY_MS = 2000;
constexpr double HALF_HEIGHT = 6.5, HALF_WIDTH = 5;
} // namespace

int GoblinNavigator::down() { return Data->ofOr("world.inversegravity", false) ? -1 : 1; }

const SurfacePathfinding& GoblinNavigator::surfaces() {
    // After a report the graph may be up to 100 ms old, otherwise up to 2000 ms. A change 40 ms
    // after a rebuild is thus seen by the first question that comes at least 60 ms later.
    int64_t age = Program::current->milliseconds() - lastRebuild;
    if (age < (isStale ? REBUILD_THROTTLE_MS : REBUILD_ANYWAY_MS) || !Level->map) return graph;
    std::vector<Vec2i> vines;
    for (auto hole : holes)
        for (int i = 1; i <= hole->openCellsBelow(); ++i)
            vines.push_back(hole->cell() + Vec2i(0, i * down()));
    graph.rebuildFromMap(*Level->map, vines, down());
    waysOfHoles.clear();
    isStale = false;
    lastRebuild = Program::current->milliseconds();
    return graph;
}

bool GoblinNavigator::knows(const GoblinBurrow& hole) {
    // `isStale` is still true after this call if the last rebuild was too recent, and then a new
    // hole may be missing from the graph.
    surfaces();
    return !isStale && std::ranges::find(holes, &hole) != holes.end();
}
const GoblinNavigator::Ways& GoblinNavigator::waysFrom(const GoblinBurrow& hole) {
    auto& all = surfaces();
    auto [known, isNew] = waysOfHoles.try_emplace(&hole);
    if (isNew) {
        auto beside = all.getHoleAdjacentSurfaces(hole.cell());
        known->second = all.waysFrom(beside.empty() ? SurfacePathfinding::NOWHERE : beside[0], REACH);
    }
    return known->second;
}
GoblinNavigator::Ways GoblinNavigator::waysFrom(const Goblin& goblin, double longest) {
    auto& all = surfaces();
    // The goblin's ground may have been dug away since it stepped there; then the search starts at
    // the closest surface.
    int start =
        goblin.ground ? all.at(goblin.ground->cell, goblin.ground->type) : SurfacePathfinding::NOWHERE;
    return all.waysFrom(start == SurfacePathfinding::NOWHERE ? surfaceAt(goblin.globalPosition()) : start,
                        longest);
}
int GoblinNavigator::surfaceAt(Vec2 position) { return surfaces().getClosestSurface(*Level->map, position); }

bool GoblinNavigator::isSolid(Vec2i cell) {
    Tile* tile = Level->map ? Level->map->getTile(cell) : nullptr;
    return tile && tile->health > 0;
}
bool GoblinNavigator::bears(const PathNode& node) {
    if (node.type == VINE_CENTER) return surfaces().at(node.cell, VINE_CENTER) != SurfacePathfinding::NOWHERE;
    return isSolid(node.support(down()));
}

Vec2 GoblinNavigator::standing(const PathNode& node) {
    if (node.type == WALL_LEFT) return node.position + Vec2(HALF_WIDTH, 0);
    if (node.type == WALL_RIGHT) return node.position - Vec2(HALF_WIDTH, 0);
    return node.position - Vec2(0, HALF_HEIGHT * down());
}
