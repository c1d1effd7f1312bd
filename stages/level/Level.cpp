/*
 * Keeps the objects of the running level, finds them by team, and hands HUD commands to the nodes
 * in the "hud" group. Unknown teams are no error: the lookups answer with a default.
 */
#include "stages/level/Level.h"
#include "content/hud/Hud.h"
#include "content/kolv/Kolv.h"
#include "engine/scene/Scene.h"
#include "stages/level/Places.h"
#include "stages/level/Viewports.h"
#include "stages/loadout/data/Loadout.h"

REGISTER(LevelService, c) {}

void LevelService::onBuilt() { loadout = Loadout::empty(); }
void LevelService::onEnter() { randomizeSeed(); }

// A team without an entry plays at difficulty 0.
int LevelService::difficulty(std::string_view teamId) const {
    auto found = loadout->difficultyByTeamId.find(teamId);
    return found == loadout->difficultyByTeamId.end() ? 0 : found->second;
}

// Null if the team has no entry or its Kolv is gone, so callers must check.
Kolv* LevelService::getKolv(std::string_view teamId) const {
    auto found = kolvsByTeamId.find(teamId);
    return found == kolvsByTeamId.end() ? nullptr : found->second.get();
}

// An empty id matches every place. The scene is made anew for each match, as a node can't sit in
// several places.
void LevelService::addHudElement(const std::string& scene, std::string_view teamOrPlayerId) const {
    tree().each<HudPlace>("hud", [&](HudPlace& hud) {
        if (teamOrPlayerId.empty() || hud.playerId == teamOrPlayerId || hud.teamId == teamOrPlayerId)
            hud.addHudElement(makeScene(scene));
    });
}

// Leaves `loadout` as it is.
void LevelService::clear() {
    kolvsByTeamId.clear();
    monstersByTeamId.clear();
    worldsByTeamId.clear();
    mode = map = stage = nullptr;
    viewports = nullptr;
    drops = nullptr;
    initialized = false;
}

void LevelService::moveHudOut() const { tree().each<Hud>("hud", [](Hud& hud) { hud.moveOut(); }); }
void LevelService::immediateMoveOut() const { tree().each<Hud>("hud", [](Hud& hud) { hud.immediateMoveOut(); }); }
void LevelService::moveHudIn() const { tree().each<Hud>("hud", [](Hud& hud) { hud.moveIn(); }); }
