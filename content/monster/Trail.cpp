/*
 * Picks a team's path by index and measures how far along it the view begins, looking only at the
 * horizontal distance to the Kolv.
 */
#include "content/monster/Trail.h"
#include "content/worlds/Worldd.h"
#include "game/Level.h"
#include "systems/Utils.h"

Trail Trail::find(std::string_view teamId, std::string_view moveType, std::string_view side, int64_t number) {
    constexpr double VIEW_DISTANCE = 560, STEP_LENGTH = 5;
    auto world = Worldd::of(teamId);
    auto paths = world ? world->getPaths(moveType, side) : std::vector<Path*>();
    if (number < 0 || number >= int64_t(paths.size()) || !Level->getKolv(teamId)) return {};
    Trail trail{paths[size_t(number)]};
    double middle = Utils::getKolvPosition(teamId).x;
    // A straight, level path that begins 900 pixels away gives 340, since 560 is no longer
    // greater.
    while (trail.seen < trail.length() && std::abs(trail.at(trail.seen).x - middle) > VIEW_DISTANCE)
        trail.seen += STEP_LENGTH;
    return trail;
}
