#include "content/map/Sight.h"
#include "content/map/Map.h"
#include "systems/data/Data.h"

REGISTER(Sight, c) {}

void Sight::onReady() { Data->follow(this, "map.revealdistance", &Sight::setDistance); }

void Sight::setDistance(int cells, int before) {
    auto map = as<Map>(parent());
    if (!map->isMapReady() || cells == before) return;
    map->tileCoordsToReveal.push_back({0, -1});
    map->floodRevealTiles(true);
    map->removeAllEmptyBorderTilesVisually();
}
