/*
 * Each physics step moves a square of nine probes ahead of the Tarrow and frees the tiles under
 * them. It does nothing unless its parent is a Tarrow and the level has a map.
 */
#include "content/tarrow/DebugAutoDestructionArea.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "stages/level/Level.h"

REGISTER(DebugAutoDestructionArea, c) { c.field("radius", &DebugAutoDestructionArea::radius); }

void DebugAutoDestructionArea::physicsStep(double dt) {
    constexpr double AHEAD = 20, RATE = 14;
    auto tarrow = as<Tarrow>(parent());
    auto map = as<Map>(Level->map.get());
    if (!tarrow || !map) return;
    // The cap at 1 keeps a long step from overshooting the target.
    setPosition(position().lerp(tarrow->moveDirectionInput * AHEAD, std::min(1.0, RATE * dt)));
    std::vector<Vec2i> touched;
    for (double x : {-radius, 0.0, radius})
        for (double y : {-radius, 0.0, radius})
            touched.push_back(map->getTileCoord(globalPosition() + Vec2(x, y)));
    map->freeTiles(touched);
}
