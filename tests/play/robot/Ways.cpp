#include "tests/play/robot/Ways.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include <queue>

namespace {
const Vec2i SIDES[] = {{0, 1}, {-1, 0}, {1, 0}, {0, -1}};
} // namespace

Ways::Ways(const Map& map, Vec2i from, const Drill& drill) : map(map), from(from), drill(drill) {
    using Step = std::pair<double, Vec2i>;
    auto later = [](const Step& a, const Step& b) { return a.first > b.first; };
    std::priority_queue<Step, std::vector<Step>, decltype(later)> next(later);
    next.push({0, from});
    times[from] = 0;
    while (!next.empty()) {
        auto [time, cell] = next.top();
        next.pop();
        if (time > times[cell]) continue;
        for (Vec2i side : SIDES) {
            Vec2i there = cell + side;
            if (time + TILE_SIZE / drill.speed >= to(there)) continue; // through an open cell, at best
            double arrival = time + effort(there);
            if (arrival >= to(there)) continue;
            times[there] = arrival;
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

double Ways::to(Vec2i cell) const {
    auto found = times.find(cell);
    return found == times.end() ? NEVER : found->second;
}

Vec2i Ways::firstStepTo(Vec2i cell) const {
    while (cell != from) {
        auto before = cameFrom.find(cell);
        if (before == cameFrom.end()) return from;
        if (before->second == from) return cell;
        cell = before->second;
    }
    return from;
}

int Ways::turnOn(Vec2i cell) const {
    int turn = 0;
    while (cell != from) {
        auto before = cameFrom.find(cell);
        if (before == cameFrom.end()) return 0;
        if (int aside = cell.x - before->second.x; aside != 0) turn = aside;
        cell = before->second;
    }
    return turn;
}

bool Ways::isKnown(const Map& map, Vec2i cell) { return map.getVisibleTileCoords().contains(cell); }
int Ways::darkNeighbours(const Map& map, Vec2i cell) {
    int dark = 0;
    for (Vec2i side : SIDES) dark += !isKnown(map, cell + side);
    return dark;
}
