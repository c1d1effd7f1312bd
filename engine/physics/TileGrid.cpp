/*
 * Keeps square tiles in a flat array of cells, builds the solver's edges for their open sides, and
 * finds the tile at a place, the way out of rock and the first tile on a ray. TileBody::update
 * decides which cell a tile holds, through put and take. These only note the cell in `changed`;
 * raiseWalls later rebuilds the sides around all noted cells together. A tile's `neighbours` mask
 * records what its sides were built for, so unchanged tiles cost little.
 */
#include "engine/physics/TileGrid.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Space.h"
#include <algorithm>

REGISTER(TileGrid, c) { c.field("tileSize", &TileGrid::tileSize); }
REGISTER(TileBody, c) { c.field("off", &TileBody::isOff, &TileBody::setOff); }

namespace {
constexpr int SPARE_CELLS = 16;         // cells added on each side when the grid grows
constexpr int FARTHEST_CELL = 100'000;  // cells from the origin; tiles beyond are refused as mistakes
constexpr int64_t MOST_CELLS = 1 << 24; // cells; larger grids are refused
// The neighbours of a cell, clockwise from the top. Those with an even index share a side with it.
constexpr Vec2i NEIGHBOURS[8] = {{0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};
// A built tile without neighbours stores 256, so 0 is free to mean that the sides must be made
// anew.
constexpr uint16_t WALLS_BUILT = 1 << 8; // the lower eight bits stand for the neighbours
} // namespace

// ---- cells ----

TileBody*& TileGrid::slot(Vec2i cell) {
    // The cell must lie in `area`, since nothing is checked here. Cells are stored row by row.
    Vec2i at = cell - area.position;
    return cells[size_t(at.y) * size_t(area.size.x) + size_t(at.x)];
}
TileBody* TileGrid::tile(Vec2i cell) const {
    return area.contains(cell) ? const_cast<TileGrid*>(this)->slot(cell) : nullptr;
}
Vec2i TileGrid::cellAt(Vec2 global) const {
    // The origin is the middle of cell 0, hence the half: with tiles of 24 pixels, 11 pixels to
    // the right is still cell 0, and 12 is cell 1.
    return Vec2i(((global - origin) / tileSize + Vec2(0.5, 0.5)).floor());
}
Vec2 TileGrid::centreOf(Vec2i cell) const { return origin + Vec2(cell) * tileSize; }

void TileGrid::onPresence() {
    origin = globalPosition();
    auto& grids = physics().space().grids;
    // Erased first, so that a repeated call never lists the grid twice.
    std::erase(grids, this);
    if (isInTree() && !isAway()) grids.push_back(this);
}
void TileGrid::onPlaced() {
    // The sides are built from world positions, so a moved grid has to rebuild those of each tile.
    origin = globalPosition();
    for (TileBody* tile : cells)
        if (tile) tile->onSurfaceChanged();
}

bool TileGrid::put(TileBody& tile) {
    Vec2i cell = tile.ownCell;
    if (std::max(std::abs(cell.x), std::abs(cell.y)) > FARTHEST_CELL) return false;
    if (!area.contains(cell)) {
        // The first tile at (0, 0) makes room for 33 x 33 cells from (-16, -16), so tiles added
        // nearby need no new array.
        Recti spot(cell, Vec2i::ONE), wider = (area.empty() ? spot : area.merged(spot)).grown(SPARE_CELLS);
        // Counted in 64 bits: 200,000 cells each way would overflow an int.
        if (int64_t(wider.size.x) * wider.size.y > MOST_CELLS) return false;
        auto old = std::exchange(cells, std::vector<TileBody*>(size_t(wider.size.x) * size_t(wider.size.y)));
        // slot counts from `area`, so this must change before the old tiles are put back.
        area = wider;
        for (TileBody* each : old)
            if (each) slot(each->ownCell) = each;
    }
    slot(cell) = &tile; // replaces a tile that is about to end
    changed.push_back(cell);
    return true;
}

// `ownCell` must still be the cell that the tile was put in; update changes it only afterwards.
void TileGrid::take(TileBody& tile) {
    Space& space = physics().space();
    for (auto& side : tile.sides)
        if (side) space.solver.removeSide(std::exchange(side, nullptr));
    // put may have given the cell to another tile, which must stay.
    if (slot(tile.ownCell) == &tile) slot(tile.ownCell) = nullptr;
    tile.neighbours = 0;
    changed.push_back(tile.ownCell);
}

// ---- walls for the solver: the open sides of the tiles ----

bool TileGrid::raiseWalls(Solver& solver) {
    if (changed.empty()) return false;
    // A cell may come up several times; the mask in raiseWall makes repeats cheap. Diagonal
    // neighbours count too, because the ends of a side depend on them.
    for (Vec2i cell : std::exchange(changed, {})) {
        if (TileBody* there = tile(cell)) raiseWall(*there, solver);
        for (Vec2i beside : NEIGHBOURS)
            if (TileBody* there = tile(cell + beside)) raiseWall(*there, solver);
    }
    return true;
}

void TileGrid::raiseWall(TileBody& tile, Solver& solver) {
    uint16_t around = WALLS_BUILT;
    for (int i = 0; i < 8; ++i) {
        TileBody* other = this->tile(tile.ownCell + NEIGHBOURS[i]);
        // A neighbour covers a side only if it has all layers of this tile. With layers 3 here and
        // 1 there, layer 2 is left over and the side stays open for bodies that collide with it.
        if (other && !(tile.layers() & ~other->layers())) around |= uint16_t(1 << i);
    }
    if (std::exchange(tile.neighbours, around) == around) return;

    Vec2 centre = centreOf(tile.ownCell);
    for (int i = 0; i < 4; ++i) {
        if (tile.sides[i]) solver.removeSide(std::exchange(tile.sides[i], nullptr));
        // Counts clockwise from the neighbour that side i faces. For the left side, i = 3,
        // isWall(2) looks at (6 + 2) % 8 = 0, the top.
        auto isWall = [&](int neighbour) { return around & 1 << (2 * i + neighbour) % 8; };
        if (isWall(0)) continue;
        // Finds how the wall goes on at each end of this side. `up` points out of the tile.
        Vec2 up = Vec2(NEIGHBOURS[2 * i]) * tileSize, right = Vec2(NEIGHBOURS[(2 * i + 2) % 8]) * tileSize;
        Vec2 from = centre + (up - right) / 2, to = centre + (up + right) / 2;
        // The diagonal is asked first, as a wall there turns the surface outward even if the cell
        // beside is filled. For the top side of a 24 pixel tile centred on (0, 0), `to` is (12,
        // -12); the next point is (12, -36) with a wall at the upper right, (36, -12) with one
        // only at the right, else (12, 12).
        Vec2 before = isWall(7)   ? up
                      : isWall(6) ? -right
                                  : -up,
             after = isWall(1)   ? up
                     : isWall(2) ? right
                                 : -up;
        tile.sides[i] = solver.addSide(tile, from + before, from, to, to + after);
    }
}

Vec2 TileGrid::wayOut(Vec2 from, uint32_t mask) const {
    constexpr int SEARCHED_CELLS = 3;
    constexpr double LONGEST_STEP_PIXELS = 4;
    auto blocks = [&](Vec2i cell) {
        TileBody* there = tile(cell);
        return there && there->layers() & mask;
    };
    Vec2i cell = cellAt(from);
    if (!blocks(cell)) return {};
    // `best` starts longer than a useful move; if every searched cell is blocked, it stays and
    // leads to the right. `half` is a pixel short, so the goal lies inside the open cell and not
    // on its border.
    Vec2 best(SEARCHED_CELLS * tileSize, 0), half(tileSize / 2 - 1, tileSize / 2 - 1);
    for (int y = -SEARCHED_CELLS; y <= SEARCHED_CELLS; ++y)
        for (int x = -SEARCHED_CELLS; x <= SEARCHED_CELLS; ++x) {
            if (blocks(cell + Vec2i(x, y))) continue;
            Vec2 centre = centreOf(cell + Vec2i(x, y));
            // The shortest way into that cell. From 10 pixels right of the middle of a 24 pixel
            // tile, the right cell begins at 24 - 11 = 13, so the way is 3 pixels; to the left it
            // would be 23.
            Vec2 way = from.max(centre - half).min(centre + half) - from;
            if (way.lengthSquared() < best.lengthSquared()) best = way;
        }
    return best.limitLength(LONGEST_STEP_PIXELS);
}

// ---- rays ----

// Follows the ray from cell to cell, up to the nearest hit so far.
void TileGrid::cast(const Ray& ray, Hit& nearest) const {
    if (area.empty()) return;
    Vec2 corner = centreOf(area.position) - Vec2(tileSize, tileSize) / 2, way = ray.to - ray.from;
    // From here on, places are in cells from the corner of the area, and shares run from 0 at the
    // ray's start to 1 at its end.
    double at[2] = {(double(ray.from.x) - corner.x) / tileSize, (double(ray.from.y) - corner.y) / tileSize};
    double by[2] = {way.x / tileSize, way.y / tileSize};
    int size[2] = {area.size.x, area.size.y}, cell[2], axis = -1; // axis: of the last border crossed
    double share = 0, end = nearest.share, next[2];
    for (int i = 0; i < 2; ++i) {
        if (by[i] == 0 && (at[i] < 0 || at[i] >= size[i])) return;
        if (by[i] == 0) continue;
        // Cuts the ray to the area. From -2 with a way of 10 across 5 cells, it is inside from
        // share 0.2 to 0.7.
        double in = -at[i] / by[i], out = (size[i] - at[i]) / by[i];
        if (in > out) std::swap(in, out);
        if (in > share) share = in, axis = i;
        end = std::min(end, out);
    }
    if (share >= end) return;
    auto border = [&](int i) {
        // The share at which the ray leaves the cell on this axis: from 0.25 with a way of 2, cell
        // 0 ends at 0.375. An axis without movement gives infinity and is never crossed.
        return by[i] == 0 ? std::numeric_limits<double>::infinity() : (cell[i] + (by[i] > 0) - at[i]) / by[i];
    };
    for (int i = 0; i < 2; ++i) {
        double start = at[i] + by[i] * share; // from a border, the ray begins in the cell that it leaves
        // Going right from exactly 3.0 begins in cell 2, going left in cell 3. The clamp keeps a
        // ray that enters at the area's edge inside the array.
        cell[i] = clamp(by[i] > 0 ? int(std::ceil(start)) - 1 : int(std::floor(start)), 0, size[i] - 1);
        next[i] = border(i);
    }
    for (;;) {
        TileBody* there = cells[size_t(cell[1]) * size_t(size[0]) + size_t(cell[0])];
        if (there && ray.meets(*there)) {
            // Without a crossed border the ray began in this tile: there is no normal, and it
            // counts only if the ray asks for it.
            if (axis >= 0) {
                Vec2 normal(axis == 0 ? -sign(by[0]) : 0, axis == 1 ? -sign(by[1]) : 0);
                nearest = {there, ray.from + way * share, normal, share};
                return;
            }
            if (ray.fromInside) {
                nearest = {there, ray.from, {}, 0};
                return;
            }
        }
        axis = next[0] < next[1] ? 0 : 1;
        // A ray without length has infinity on both axes and ends here after its first cell.
        share = std::max(next[axis], 0.0);
        cell[axis] += sign(by[axis]);
        if (share >= end || cell[axis] < 0 || cell[axis] >= size[axis]) return;
        next[axis] = border(axis);
    }
}

// ---- the tile ----

void TileBody::update() {
    bool stands = isInTree() && !isAway() && !off;
    TileGrid* wanted = stands ? ancestor<TileGrid>() : nullptr;
    if (stands && !wanted) Program::current->log.error("a tile needs a TileGrid above it: " + treePath());
    Vec2i cell = wanted ? wanted->cellAt(globalPosition()) : ownCell;
    if (wanted == grid && cell == ownCell) return;
    if (grid) {
        // take needs the old cell, and put below needs the new one, so `ownCell` changes between
        // them.
        grid->take(*this);
        physics().space().missed(*this);
    }
    ownCell = cell;
    grid = wanted && wanted->put(*this) ? wanted : nullptr;
}
void TileBody::onPresence() { update(); }
void TileBody::onPlaced() {
    if (grid) update();
}
void TileBody::setOff(bool value) {
    if (std::exchange(off, value) != value) update();
}
// In the solver the sides of a tile have its layers, so new layers need new sides.
void TileBody::onLayersChanged() { onSurfaceChanged(); }
void TileBody::onSurfaceChanged() {
    if (!grid) return;
    // No mask from raiseWall is 0, so the sides are certain to be rebuilt.
    neighbours = 0;
    grid->changed.push_back(ownCell);
}
