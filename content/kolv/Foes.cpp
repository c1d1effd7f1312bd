/*
 * Decides which areas a team may hit and finds the director of its waves. Both functions return
 * null when nothing fits, and `foeOf` also accepts a null area.
 */
#include "content/kolv/Foes.h"
#include "engine/physics/Collider.h"
#include "game/Level.h"

Hittable* foeOf(std::string_view teamId, Collider* area) {
    auto monster = area && area->isIn("monster") ? as<Hittable>(area) : nullptr;
    bool isFoe = monster && monster->canBeHit() && (teamId.empty() || monster->attacks(teamId));
    return isFoe ? monster : nullptr;
}

WaveDirector* WaveDirector::of(std::string_view teamId) {
    auto found = Level->monstersByTeamId.find(teamId);
    return found == Level->monstersByTeamId.end() ? nullptr : as<WaveDirector>(found->second);
}
