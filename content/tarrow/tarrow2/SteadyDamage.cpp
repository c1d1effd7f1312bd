/*
 * Adds up the damage to one tile and deals it as a single hit every 0.1 seconds; when the target
 * changes, the old tile, if it still exists, first gets what is owed.
 */
#include "content/tarrow/tarrow2/SteadyDamage.h"
#include "content/map/tile/Tile.h"

void SteadyDamage::add(Tile& tile, Vec2 way, double damage, double dt, const std::string& teamId,
                       const std::string& tarrowTechId) {
    constexpr double SECONDS_BETWEEN_HITS = 0.1;
    if (target != &tile) {
        if (target && owed > 0) target->hit(way, owed, teamId, tarrowTechId);
        target = &tile;
        owed = time = 0;
    }
    owed += damage;
    time += dt;
    if (time < SECONDS_BETWEEN_HITS) return;
    tile.hit(way, owed, teamId, tarrowTechId);
    owed = time = 0;
}
