#include "tests/session/TrialLevel.h"
#include "stages/level/Level.h"
#include "stages/level/LevelStartData.h"
#include "systems/network/Network.h"

REGISTER(TrialMap, c) {}
REGISTER(TrialLevel, c) { c.remote("setStageSpawnData", &TrialLevel::setStageSpawnData, FromHost); }

Dict TrialMap::getMapData() const {
    Dict layers;
    for (int layer = 0; layer < MapData::LAYERS; ++layer)
        layers.set(layer, start->tileData->get_layer_data(layer));
    return layers;
}

void TrialLevel::onEnter() {
    Super::onEnter();
    if (Network->is_server()) Network->update_local_connection_state(LEVEL_STAGE_SPAWN);
}
void TrialLevel::build(const StageData& data) {
    auto map = add(make<TrialMap>());
    map->start = data.level ? data.level : std::make_shared<LevelStartData>();
    if (!map->start->tileData) {
        map->start->tileData = std::make_shared<MapData>();
        for (int x = 0; x < 20; ++x)
            for (int y = 0; y < 20; ++y) {
                map->start->tileData->set_biomev({x, y}, 0);
                map->start->tileData->set_hardnessv({x, y}, 0);
            }
    }
    Level->map = map;
    is_level_built = true;
    if (Network->is_server()) Network->update_local_connection_state(LEVEL_STAGE_SYNC);
}
void TrialLevel::sendStageSpawnPackets(int peerId) {
    remote(this, &TrialLevel::setStageSpawnData, Bytes{0}).to(peerId);
}
void TrialLevel::setStageSpawnData(Bytes) { Network->update_local_connection_state(LEVEL_STAGE_SYNC); }

Files withTrialLevel() {
    return projectWith("session", {{"stages/level/LevelStage.yaml", "class: TrialLevel"}});
}
