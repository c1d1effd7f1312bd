/*
 * Keeps references to the parts of the running level and passes requests on to HUDs and hint
 * places, which it finds by their group in the tree. It therefore needs no list of views, and a
 * request reaches nobody if no HUD exists. Lookups by team answer with an empty result for an
 * unknown team, so callers must check it. Hints are the one part that depends on time:
 * addTutorial() may hold them back until the level is built.
 */
#include "game/Level.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "engine/scene/Scene.h"
#include "game/OfferedTutorials.h"
#include "game/RunStage.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"

REGISTER(LevelService, c) {}

// difficulty() and others use the loadout without a check, so an empty one stands in until a real
// one is set.
void LevelService::onBuilt() { loadout = Loadout::empty(); }
void LevelService::onEnter() { randomizeSeed(); }

int LevelService::difficulty(std::string_view teamId) const {
    auto found = loadout->difficultyByTeamId.find(teamId);
    return found == loadout->difficultyByTeamId.end() ? 0 : found->second;
}

Kolv* LevelService::getKolv(std::string_view teamId) const {
    auto found = kolvsByTeamId.find(teamId);
    return found == kolvsByTeamId.end() ? nullptr : found->second.get();
}

std::optional<Vec2> LevelService::placeOf(std::string_view teamId) const {
    Kolv* kolv = getKolv(teamId);
    // An empty result and not (0, 0), which could be a real place.
    return kolv ? std::optional(kolv->globalPosition()) : std::nullopt;
}
const MapData* LevelService::mine() const { return map ? &map->getTileData() : nullptr; }

void LevelService::addHudElement(const std::string& scene, std::string_view teamOrPlayerId) const {
    tree().each<HudPlace>("hud", [&](HudPlace& hud) {
        // A HUD matches by its player or by its team and gets one instance even if both fit. The
        // scene is made inside the loop because a node can't have several parents.
        if (teamOrPlayerId.empty() || hud.playerId == teamOrPlayerId || hud.teamId == teamOrPlayerId)
            hud.addHudElement(makeScene(scene));
    });
}

void LevelService::clear() {
    // Forgets the references without deleting the nodes themselves.
    kolvsByTeamId.clear();
    monstersByTeamId.clear();
    worldsByTeamId.clear();
    fullscreenTutorials.clear();
    map = nullptr;
    mode = nullptr;
    stage = nullptr;
    viewports = nullptr;
    drops = nullptr;
    initialized = false;
}

void LevelService::moveHudOut() const {
    tree().each<HudPlace>("hud", [](HudPlace& hud) { hud.moveOut(); });
}
void LevelService::immediateMoveOut() const {
    tree().each<HudPlace>("hud", [](HudPlace& hud) { hud.immediateMoveOut(); });
}
void LevelService::moveHudIn() const {
    tree().each<HudPlace>("hud", [](HudPlace& hud) { hud.moveIn(); });
}

// ---- hints ----

// While the level is being built, the hint waits; on a client until the host has sent all properties, which
// tell what has been bought.
void LevelService::addTutorial(Node* parent, const std::string& id, const std::string& teamOrPlayerId) {
    // Offers are kept in a child of the stage, so without a stage there is no place for them. In
    // the loadout this is expected and passes without a warning.
    if (!stage) {
        if (!StageManager->isInLoadout())
            Logger->warn(id + " tutorial did not get added because the level stage does not exist.");
        return;
    }
    if (teamOrPlayerId.empty())
        return Logger->error(
            id + " tutorial did not have an accompanying team or player id, not adding tutorial.");
    // Copies the ids, because it may run long after this call has returned and the caller's
    // strings are gone.
    auto offer = [this, parent, id, teamOrPlayerId] {
        // The first hint of a stage creates the collection; later ones share it.
        auto offered = stage->child<OfferedTutorials>();
        if (!offered) offered = stage->add(make<OfferedTutorials>());
        offered->offer(parent, id, teamOrPlayerId);
    };
    // The signal has already fired in this case, so waiting for it would lose the hint.
    if (stage->isLevelBuilt) return offer();
    stage->levelBuilt
        .connect(parent,
                 [parent, offer] {
                     // A client starts its second wait only when its level is built. Each
                     // connection is made with once(), so a later full sync doesn't offer the same
                     // hint again.
                     if (Network->isServer())
                         offer();
                     else
                         Data->fullSyncReceived.connect(parent, offer).once();
                 })
        .once();
}
void LevelService::activateTutorials() const {
    tree().each<HintPlace>("tutorial-manager", [](HintPlace& hints) { hints.activate(); });
}
void LevelService::deactivateTutorials() const {
    tree().each<HintPlace>("tutorial-manager", [](HintPlace& hints) { hints.deactivate(); });
}
