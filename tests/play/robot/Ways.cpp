#include "tests/play/robot/Ways.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include <algorithm>
#include <queue>

namespace {
const Vec2i SIDES[] = {{0, 1}, {-1, 0}, {1, 0}, {0, -1}};
constexpr int FARTHEST_LEAP = 3;
constexpr double DIGS_FROM_A_WALL = 4; // digging takes this many times as long as from a floor
} // namespace

Ways::Ways(const Map& map, Vec2i from, const Drill& drill) : map(map), from(from), drill(drill) {
    using Step = std::pair<double, Vec2i>;
    auto later = [](const Step& a, const Step& b) { return a.first > b.first; };
    std::priority_queue<Step, std::vector<Step>, decltype(later)> next(later);
    next.push({0, from});
    times[from] = leaps[from] = 0;
    while (!next.empty()) {
        auto [time, cell] = next.top();
        next.pop();
        if (time > times[cell]) continue;
        for (Vec2i side : SIDES) {
            Vec2i there = cell + side;
            // skips the cell if a known way takes no longer than this one would through an open cell
            if (time + TILE_SIZE / drill.speed >= to(there)) continue;
            int leap = drill.flies ? 0 : leapTo(there, cell);
            if (leap > FARTHEST_LEAP) continue;
            bool slides = !drill.flies && side.y == 0 && isOpen(cell + Vec2i::DOWN) && !isOpen(there);
            double arrival = time + effort(there) * (slides ? DIGS_FROM_A_WALL : 1);
            if (arrival >= to(there)) continue;
            times[there] = arrival;
            if (!drill.flies) leaps[there] = leap;
            cameFrom[there] = cell;
            next.push({arrival, there});
        }
    }
}

double Ways::effort(Vec2i cell) const {
    auto seen = map.getVisibleTileCoords().find(cell);
    if (seen == map.getVisibleTileCoords().end()) return NEVER;
    double way = TILE_SIZE / drill.speed;
    if (seen->second == TILE_EMPTY) return way;
    Tile* tile = map.getTile(cell);
    if (!tile || tile->hardness == HARDNESS_INDESTRUCTIBLE) return NEVER;
    return way + std::ceil(std::max(0.0, tile->health) / drill.strength) * drill.pause;
}

bool Ways::isOpen(Vec2i cell) const {
    auto seen = map.getVisibleTileCoords().find(cell);
    return seen != map.getVisibleTileCoords().end() && seen->second == TILE_EMPTY;
}
bool Ways::hasHold(Vec2i cell) const {
    return !isOpen(cell + Vec2i::DOWN) || !isOpen(cell + Vec2i::LEFT) || !isOpen(cell + Vec2i::RIGHT);
}
// The number of cells without a hold, a floor or a wall, that a leap has crossed when it reaches `cell`. To
// leap upward, the third Tarrow needs a hold to jump from; sideways a second jump in the air helps.
int Ways::leapTo(Vec2i cell, Vec2i from) const {
    if (cell.y < from.y && !hasHold(from))
        return hasHold(cell) && hasHold(from + Vec2i::DOWN) ? 0 : FARTHEST_LEAP + 1;
    return hasHold(cell) ? 0 : leaps.at(from) + (cell.y <= from.y);
}

double Ways::to(Vec2i cell) const {
    auto found = times.find(cell);
    return found == times.end() ? NEVER : found->second;
}

Vec2i Ways::nextStepTo(Vec2i cell, Vec2i here) const {
    Vec2i next = cell;
    for (; cell != here; cell = cameFrom.at(cell)) {
        if (!cameFrom.contains(cell)) return here;
        next = cell;
    }
    return next;
}

std::vector<Vec2i> Ways::stepsTo(Vec2i cell) const {
    std::vector<Vec2i> steps;
    for (; cell != from; cell = cameFrom.at(cell)) {
        if (!cameFrom.contains(cell)) return {};
        steps.push_back(cell);
    }
    std::ranges::reverse(steps);
    return steps;
}

bool Ways::isKnown(const Map& map, Vec2i cell) { return map.getVisibleTileCoords().contains(cell); }
int Ways::darkNeighbours(const Map& map, Vec2i cell) {
    int dark = 0;
    for (Vec2i side : SIDES) dark += !isKnown(map, cell + side);
    return dark;
}
