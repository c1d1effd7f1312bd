/*
 * Turns the known part of the mine into a graph of floors, walls and vines, and searches it for
 * ways that goblins can take. `rebuildFromMap` has to run first: it fills the grid, adds the
 * surfaces, then joins them by walks and finally by jumps. Surfaces are named by their index,
 * which the grid, the edges and the steps of `Ways` share, so indices and `Ways` from before a
 * rebuild must not be used after it. `waysFrom` records for each surface it reaches where it came
 * from, and `path` follows that record back from the goal.
 */
#include "content/tarrow/tarrow4/goblins/SurfacePathfinding.h"
#include "content/map/Map.h"
#include "systems/data/SaveRecord.h"
#include <algorithm>
#include <queue>

namespace {
constexpr double HALF_TILE = TILE_SIZE / 2.0;
constexpr double VINE_WEIGHT = 0.1; // factor for the cost of vines, so that goblins prefer them
constexpr Vec2i NEIGHBOURS[] = {Vec2i::LEFT, Vec2i::RIGHT, Vec2i::UP, Vec2i::DOWN};
// Vines are missing here because `joinJumps` connects them from the vine's side, and `join` adds
// both directions.
constexpr SurfaceType ROCK_SURFACES[] = {FLOOR_TOP, WALL_LEFT, WALL_RIGHT};

Vec2i wallSide(SurfaceType wall) { return wall == WALL_LEFT ? Vec2i::LEFT : Vec2i::RIGHT; }
} // namespace

void PathNode::keep(SaveRecord& save) {
    save("position", position)("cell", cell)("type", type, VINE_CENTER)("isJump", isJump);
}
// With `down` = 1, a floor in cell (4, 7) rests on (4, 8), and a left wall in the same cell
// belongs to the rock at (3, 7).
Vec2i PathNode::support(int down) const {
    if (type == VINE_CENTER) return cell;
    return cell + (type == FLOOR_TOP ? Vec2i(0, down) : wallSide(type));
}

// ---- the graph ----

void SurfacePathfinding::rebuildFromMap(const Map& map, const std::vector<Vec2i>& vines, int towardGround) {
    // Must be set before surfaces are added and joined, since all of that depends on which way is
    // down.
    down = towardGround;
    surfaces.clear();
    readMine(map);
    for (auto& [cell, resource] : map.getVisibleTileCoords()) {
        if (!isOpen(cell)) continue;
        Vec2 middle = map.getTilePos(cell);
        // The position is the middle of the rock's face, half a tile from the centre of the open
        // cell. With inverse gravity this is the ceiling.
        if (isSolid(cell + Vec2i(0, down))) add(cell, FLOOR_TOP, middle + Vec2(0, HALF_TILE * down));
        for (auto wall : {WALL_LEFT, WALL_RIGHT})
            if (isSolid(cell + wallSide(wall))) add(cell, wall, middle + Vec2(wallSide(wall)) * HALF_TILE);
    }
    // The second check skips a cell that is listed twice; otherwise the grid would know just the
    // later of two surfaces.
    for (Vec2i cell : vines)
        if (isOpen(cell) && at(cell, VINE_CENTER) == NOWHERE) add(cell, VINE_CENTER, map.getTilePos(cell));

    // The list never shrinks, so it can be longer than `surfaces`. All lists are cleared, also
    // those beyond the current size, and loops must use `size()`.
    if (edges.size() < surfaces.size()) edges.resize(surfaces.size());
    for (auto& list : edges) list.clear();
    for (int i = 0; i < size(); ++i) joinWalks(i);
    // Jumps connect only surfaces between which goblins can't walk.
    for (int i = 0; i < size(); ++i) joinJumps(i);
}

// Copies the known part of the mine into a grid, with a rim of unknown cells.
void SurfacePathfinding::readMine(const Map& map) {
    auto& seen = map.getVisibleTileCoords();
    constexpr Vec2i RIM(3, 3);
    Vec2i least, most;
    // The maximum is found as the negated minimum of the negated values.
    for (auto& [cell, resource] : seen) least = least.min(cell), most = -(-most).min(-cell);
    corner = least - RIM;
    // `extent` is a size, not a corner. If the cells reach from x = -5 to 4, the grid starts at -8
    // and is 15 wide, so its last column is 6.
    extent = most + RIM - corner;
    grid.assign(size_t(extent.x) * size_t(extent.y), {});
    for (auto& [cell, resource] : seen) {
        Vec2i in = cell - corner;
        // Open cells above the mine belong to the Kolv's shaft, where goblins don't walk.
        Kind kind = resource >= 0 ? Solid : cell.y >= 0 ? Open : Unknown;
        grid[size_t(in.y) * size_t(extent.x) + size_t(in.x)].kind = kind;
    }
}
const SurfacePathfinding::Cell& SurfacePathfinding::look(Vec2i cell) const {
    // Cells outside the grid share this one, which is unknown and has no surfaces. So callers can
    // look at neighbours without checking the range.
    static const Cell OUTSIDE;
    Vec2i in = cell - corner;
    bool isInside = in.x >= 0 && in.y >= 0 && in.x < extent.x && in.y < extent.y;
    return isInside ? grid[size_t(in.y) * size_t(extent.x) + size_t(in.x)] : OUTSIDE;
}
int SurfacePathfinding::at(Vec2i cell, SurfaceType type) const { return look(cell).surfaces[type]; }

// The cell must be inside the grid, or the shared cell of `look` would be changed. Both callers
// ensure this by adding to open cells only. The index is taken before the surface is appended, so
// it is the one that the new surface gets.
void SurfacePathfinding::add(Vec2i cell, SurfaceType type, Vec2 position) {
    const_cast<Cell&>(look(cell)).surfaces[type] = size();
    surfaces.push_back({position, cell, type});
}

// Does nothing if the target doesn't exist or is already joined, so callers can simply try all
// candidates. The first edge between two surfaces stays, which is why walks have to be joined
// before jumps.
void SurfacePathfinding::join(int from, Vec2i cell, SurfaceType type, bool isJump) {
    int to = at(cell, type);
    if (to == NOWHERE || to == from ||
        std::ranges::find(edges[size_t(from)], to, &Edge::to) != edges[size_t(from)].end())
        return;
    float length = float((*this)[from].position.distanceTo((*this)[to].position));
    edges[size_t(from)].push_back({to, length, isJump});
    edges[size_t(to)].push_back({from, length, isJump});
}

// Connects neighbouring surfaces on which goblins can walk, also around corners.
void SurfacePathfinding::joinWalks(int from) {
    auto [position, cell, type, _] = (*this)[from];
    Vec2i below(0, down);
    if (type == FLOOR_TOP) {
        for (auto wall : {WALL_LEFT, WALL_RIGHT}) {
            Vec2i side = wallSide(wall);
            join(from, cell + side, FLOOR_TOP, false);
            join(from, cell, wall, false);
            // Goes around the outer edge of the rock, if there is room beside it. From the floor
            // of (4, 7) to the right, this is the left wall of (5, 8): both are faces of the rock
            // at (4, 8).
            if (isOpen(cell + side))
                join(from, cell + side + below, wall == WALL_LEFT ? WALL_RIGHT : WALL_LEFT, false);
        }
        return;
    }
    join(from, cell + below, type, false);
    join(from, cell - below, type, false);
    // The same outer edge from the wall's side: up over the top of the rock and onto its floor.
    if (type != VINE_CENTER && isOpen(cell - below))
        join(from, cell + wallSide(type) - below, FLOOR_TOP, false);
}

// Connects surfaces by jumps: over gaps of one cell, and to other surfaces nearby.
void SurfacePathfinding::joinJumps(int from) {
    auto [position, cell, type, _] = (*this)[from];
    if (type == VINE_CENTER) {
        // Tries the vine's own cell and the eight around it. A diagonal jump needs both cells
        // beside it to be free of rock, so that goblins don't cut through a corner.
        for (int x = -1; x <= 1; ++x)
            for (int y = -1; y <= 1; ++y)
                if (!x || !y || (!isSolid(cell + Vec2i(x, 0)) && !isSolid(cell + Vec2i(0, y))))
                    for (auto other : ROCK_SURFACES) join(from, cell + Vec2i(x, y), other, true);
        return;
    }
    for (Vec2i beside : NEIGHBOURS) {
        bool isAlong = type == FLOOR_TOP ? beside.y == 0 : beside.x == 0;
        // Only the cell between has to be open. If it has a floor too, walking is still cheaper,
        // because a jump costs JUMP_COST more for the same length.
        if (isAlong && isOpen(cell + beside)) join(from, cell + beside * 2, type, true);
        for (auto other : ROCK_SURFACES)
            if (type != FLOOR_TOP || other != FLOOR_TOP) join(from, cell + beside, other, true);
    }
}

// ---- surfaces at a place ----

int SurfacePathfinding::getClosestSurface(const Map& map, Vec2 position) const {
    Vec2i cell = map.getTileCoord(position);
    // Stays NOWHERE if none of the nine cells has a surface.
    int best = NOWHERE;
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x)
            for (int surface : look(cell + Vec2i(x, y)).surfaces)
                if (surface != NOWHERE &&
                    (best == NOWHERE || (*this)[surface].position.distanceSquaredTo(position) <
                                            (*this)[best].position.distanceSquaredTo(position)))
                    best = surface;
    return best;
}

static std::vector<int> known(std::initializer_list<int> all) {
    std::vector<int> surfaces(all);
    std::erase(surfaces, SurfacePathfinding::NOWHERE);
    return surfaces;
}
std::vector<int> SurfacePathfinding::findAllSurfacesAdjacentToTile(Vec2i tile) const {
    // The reverse of `support`: with `down` = 1, tile (4, 8) can be dug from the floor of (4, 7),
    // the left wall of (5, 8) and the right wall of (3, 8).
    return known({at(tile - Vec2i(0, down), FLOOR_TOP), at(tile + Vec2i::RIGHT, WALL_LEFT),
                  at(tile + Vec2i::LEFT, WALL_RIGHT)});
}
std::vector<int> SurfacePathfinding::getHoleAdjacentSurfaces(Vec2i cell) const {
    Vec2i below(0, down);
    // The walls beside the hole count only if the cell above it is open; the floor and a vine
    // below don't need that.
    bool hasRoom = isOpen(cell - below);
    return known({at(cell, FLOOR_TOP), hasRoom ? at(cell, WALL_LEFT) : NOWHERE,
                  hasRoom ? at(cell, WALL_RIGHT) : NOWHERE, at(cell + below, VINE_CENTER)});
}

// ---- paths ----

SurfacePathfinding::Ways SurfacePathfinding::waysFrom(int start, double longest, int goal) const {
    Ways ways;
    // Sized even when there is no start, so that `reach` can be asked about each surface and
    // returns false.
    ways.steps.resize(surfaces.size());
    if (start == NOWHERE) return ways;
    // The straight distance to the goal steers the search towards it. Without a goal it is 0, and
    // the search spreads by cost alone.
    auto left = [&](int surface) {
        return goal == NOWHERE ? 0 : (*this)[surface].position.distanceTo((*this)[goal].position);
    };
    std::priority_queue<std::pair<double, int>, std::vector<std::pair<double, int>>, std::greater<>> open;
    ways.steps[size_t(start)].cost = 0;
    open.emplace(left(start), start);
    while (!open.empty() && open.top().second != goal) {
        auto [total, here] = open.top();
        open.pop();
        auto step = ways.steps[size_t(here)];
        // Entries in the queue are never updated; a better one is added and the old one is dropped
        // here.
        if (total > step.cost + left(here)) continue; // a cheaper path here was found in the meantime
        for (auto& edge : edges[size_t(here)]) {
            auto& next = ways.steps[size_t(edge.to)];
            // The surface that is entered decides the weight, and it covers the jump too. A jump
            // of 24 pixels onto a vine costs (24 + 72) * 0.1 = 9.6, but the jump back to rock
            // costs 96.
            double weight = (*this)[edge.to].type == VINE_CENTER ? VINE_WEIGHT : 1;
            double cost = step.cost + (edge.length + (edge.isJump ? JUMP_COST : 0)) * weight;
            // The limit applies to the real length in pixels, without jump costs or the discount
            // for vines.
            if (cost >= next.cost || step.length + edge.length > longest) continue;
            next = {cost, step.length + edge.length, here, edge.isJump};
            open.emplace(cost + left(edge.to), edge.to);
        }
    }
    return ways;
}

SurfacePath SurfacePathfinding::path(const Ways& ways, int goal) const {
    SurfacePath path;
    if (!ways.reach(goal)) return path;
    // Runs from the goal back to the start, whose `from` is NOWHERE. So `path.back()` is the node
    // that the goblin reaches after `node`.
    for (int here = goal; here != NOWHERE; here = ways.steps[size_t(here)].from) {
        PathNode node = (*this)[here];
        node.isJump = ways.steps[size_t(here)].isJump;
        if (!path.empty() && !path.back().isJump &&
            (node.type == FLOOR_TOP) != (path.back().type == FLOOR_TOP)) {
            // The corner between a floor and a wall belongs to the surface that the goblin leaves.
            const PathNode &floor = node.type == FLOOR_TOP ? node : path.back(),
                           &wall = node.type == FLOOR_TOP ? path.back() : node;
            // A floor at (100, 200) and a wall at (112, 188) get a corner at (112, 200). Jumps get
            // none, since they go straight through the air.
            path.push_back({{wall.position.x, floor.position.y}, node.cell, node.type});
        }
        path.push_back(node);
    }
    std::ranges::reverse(path);
    return path;
}
