/*
 * Keeps an area a little ahead of the Tarrow above it in the tree, in the direction of steering,
 * and frees each destructible tile that enters it.
 */
#include "content/tarrow/Tarrow_Debug_AutoDestructionArea.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Tarrow.h"
#include "game/Level.h"
#include "systems/data/StoreTools.h"

REGISTER(Tarrow_Debug_AutoDestructionArea, c) {}

void Tarrow_Debug_AutoDestructionArea::onBuilt() {
    bodyEntered.connect(this, [](Body* body) {
        auto tile = as<Tile>(body);
        Map* map = Level->map;
        if (tile && map && StoreTools::isDestructable(tile)) map->freeTiles({tile->coord});
    });
}

void Tarrow_Debug_AutoDestructionArea::frame(double dt) {
    constexpr double DISTANCE_AHEAD = 20, FOLLOWING_RATE = 14;
    // The goal is relative to the parent; without input the area slides back to the middle.
    if (auto tarrow = ancestor<Tarrow>())
        setPosition(position().lerp(tarrow->moveDirectionInput * DISTANCE_AHEAD, atRate(FOLLOWING_RATE, dt)));
}
