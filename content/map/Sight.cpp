#include "content/map/Sight.h"
#include "content/map/Map.h"
#include "systems/data/Data.h"
#include <algorithm>

REGISTER(Sight, c) {}

static constexpr size_t CELLS_PER_FRAME = 100;

Map& Sight::map() const { return *as<Map>(parent()); }

void Sight::onReady() {
    setFraming(false);
    Data->follow(this, "map.revealdistance", &Sight::setDistance);
}

// Starts a new search after the distance has changed. The first call does nothing, as a new mine reveals its
// first cells by itself.
void Sight::setDistance(int cells, int before) {
    if (!map().isMapReady() || cells == before) return;
    waiting.clear();
    for (auto& [cell, resource] : map().getVisibleTileCoords())
        if (resource < 0) waiting.push_back(cell);
    std::ranges::sort(waiting, std::greater(), [](Vec2i cell) { return std::pair(cell.y, cell.x); });
    map().removeAllEmptyBorderTilesVisually(); // rock is now visible up to another distance
    setFraming(true);
}

void Sight::frame(double) {
    for (size_t left = std::min(waiting.size(), CELLS_PER_FRAME); left > 0; --left) {
        map().tileCoordsToReveal.push_back(waiting.back());
        waiting.pop_back();
    }
    map().floodRevealTiles();
    if (waiting.empty()) setFraming(false);
}
