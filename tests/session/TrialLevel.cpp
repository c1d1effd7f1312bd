/*
 * Provides a level stage with a map and one bare Tarrow per player. The host reports the spawn
 * state on entering and the sync state once build() is done. beforeStart() then sends a packet to
 * the peers that are in the spawn state, and its arrival moves each of them on to sync.
 */
#include "tests/session/TrialLevel.h"
#include "content/map/Map.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "stages/level/Level.h"
#include "systems/Utils.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

REGISTER(TrialLevel, c) { c.remote("setStageSpawnData", &TrialLevel::setStageSpawnData, FromHost); }

void TrialLevel::onEnter() {
    Super::onEnter();
    if (Network->is_server()) Network->update_local_connection_state(LEVEL_STAGE_SPAWN);
}
void TrialLevel::build(const StageData& data) {
    auto map = makeScene<Map>("content/map/Map");
    // The level's data must be in the map before init() runs; without it the map keeps what its
    // scene gives.
    if (data.level) {
        map->biomes = data.level->biomes;
        map->chamberPlacements = data.level->chamberPlacements;
        map->cavePlacements = data.level->cavePlacements;
        map->setTileData(*data.level->tileData);
    }
    Level->map = add(map);
    map->init();
    map->revealInitialState();
    for (auto& record : Level->loadout->tarrows) placeTarrow(record->playerId, record->peerId);
    // Members who join after the building get their Tarrow here.
    Lobby->member_added.connect(this, [this](MemberPtr member) {
        placeTarrow(Utils::decode_player_id(member->player_id), member->peer_id);
    });
    is_level_built = true;
    if (Network->is_server()) Network->update_local_connection_state(LEVEL_STAGE_SYNC);
}
void TrialLevel::placeTarrow(const std::string& playerId, int peerId) {
    auto tarrow = add(make<Tarrow>());
    tarrow->playerId = playerId;
    tarrow->peerId = peerId;
    Tarrows->registerTarrow(tarrow);
}
void TrialLevel::beforeStart() {
    if (Network->is_server())
        for (int peer : Network->peersIn(LEVEL_STAGE_SPAWN)) sendStageSpawnPackets(peer);
}
void TrialLevel::end() { Tarrows->clear(); }
void TrialLevel::sendStageSpawnPackets(int peerId) {
    // The receiver ignores the byte: the arrival is the message.
    remote(this, &TrialLevel::setStageSpawnData, Bytes{0}).to(peerId);
}
void TrialLevel::setStageSpawnData(Bytes) { Network->update_local_connection_state(LEVEL_STAGE_SYNC); }

// Replaces the level stage's scene, so the game loads this class instead.
Files withTrialLevel() {
    return projectWith("session", {{"stages/level/LevelStage.yaml", "class: TrialLevel"}});
}
