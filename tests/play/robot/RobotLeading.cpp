// The robot as a leader of goblins: it digs ore out, makes holes beside it, and leaves the carrying to the
// goblins.
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/drops/GoblinHole.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Node2D.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "tests/play/robot/Robot.h"

bool Robot::lacksHole(const Carryable& ore) const {
    constexpr double SERVED = 5 * TILE_SIZE;
    return ore.carryableType == "resource" && !ore.isCarried() &&
           std::ranges::none_of(tree().group(tarrow()->teamId + "-goblin_holes"), [&](Node* node) {
               auto hole = as<GoblinHole>(node);
               return (hole->digAnimationPending || hole->holeState == GoblinHole::DUG_OUT) &&
                      node->as2D()->globalPosition().distanceTo(ore.globalPosition()) < SERVED;
           });
}

bool Robot::needsHole() const {
    constexpr double NEAR_PIXELS = 2.5 * TILE_SIZE;
    Vec2 at = tarrow()->position();
    Vec2i here = map()->getTileCoord(at);
    return map()->isTileEmpty(here) && !map()->isLandmarkTile(here) &&
           std::ranges::any_of(Level->drops->drops, [&](auto& entry) {
               auto& drop = entry.second;
               if (!drop || !lacksHole(*drop)) return false;
               // In a cave or chamber no hole can be made, so one farther away will do.
               Vec2 place = drop->globalPosition();
               return place.distanceTo(at) <
                      (map()->isLandmarkTile(map()->getTileCoord(place)) ? 2 : 1) * NEAR_PIXELS;
           });
}

bool Robot::punchesHole() {
    constexpr double SIX_PUNCHES_SECONDS = 2.5, PAUSE_SECONDS = 0.2;
    double now = GameWorld->runTime;
    if (now > holdsUntil + PAUSE_SECONDS && needsHole()) holdsUntil = now + SIX_PUNCHES_SECONDS;
    return now < holdsUntil;
}
