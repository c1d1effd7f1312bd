#include "stages/landing/ClientLandingStage.h"
#include "engine/scene/Timeline.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"

REGISTER(ClientLandingStage, c) {}

void ClientLandingStage::onReady() {
    Super::onReady();
    Data->fullSyncReceived.connect(this, [this] { done(DATA_UPDATE); });
}

void ClientLandingStage::build(const StageData& data) {
    auto loadout = Loadout::fromBytes(data.value(0).bytes());
    if (loadout) Level->loadout = loadout;
    GameWorld->prepareCleanData();                             // needs the teams of the loadout
    Network->updateLocalConnectionState(LEVEL_STAGE_MAP_DATA); // asks the host to send the mine
    if (!loadout || !data.value(1).isWhole() || !data.value(2).isBool())
        return Logger->error("Invalid data sent to ClientLandingStage."); // the time limit ends the landing
    levelStartData = std::make_shared<LevelStartData>();
    levelStartData->loadout = loadout;
    levelStartData->savegame = bool(data.value(2));
    Level->levelSeed = data.value(1).whole();
    Audio->updateTrackList();
}

void ClientLandingStage::start() {
    Super::start(); // the level stage gets ready in the background
    done(LEVEL_LOADED);
}

// ---- what the host sends ----

void ClientLandingStage::remoteSetMapData(const Dict& layers) {
    auto map = std::make_shared<MapData>();
    for (auto& [layer, cells] : layers)
        if (!layer.isWhole() || layer.whole() < 0 || layer.whole() >= MapData::LAYERS ||
            !map->setLayerData(layer.as<int>(), cells.as<std::vector<int32_t>>()))
            return Logger->warn("map data without sense", "ClientLandingStage.remote_set_map_data");
    if (!levelStartData) return;
    Logger->info("received map data");
    levelStartData->tileData = map;
    done(MAP_DATA);
}
void ClientLandingStage::remoteSetUpgradeData(const Dict& upgradeData) {
    GameWorld->setUpgradeData(upgradeData);
    done(UPGRADE_DATA);
}
void ClientLandingStage::remoteSetLandmarkData(std::vector<std::string> biomes, Placements chamberPlacements,
                                               Placements cavePlacements) {
    if (!levelStartData) return;
    levelStartData->biomes = std::move(biomes);
    levelStartData->chamberPlacements = std::move(chamberPlacements);
    levelStartData->cavePlacements = std::move(cavePlacements);
    done(LANDMARK_DATA);
}

// Called when a part of what the client needs is ready. The upgrades may be missing: a client that joins a
// running game gets them after the landing.
void ClientLandingStage::done(StatusCheck check) {
    statusChecks.insert(check);
    for (auto needed : {LEVEL_LOADED, MAP_DATA, DATA_UPDATE, LANDMARK_DATA})
        if (!statusChecks.contains(needed)) return;
    if (Network->localConnectionState < LEVEL_STAGE_SPAWN)
        Network->updateLocalConnectionState(LEVEL_STAGE_SPAWN);
    if (GameWorld->devMode || levelStartData->savegame) land();
}

// ---- the end of the landing ----

void ClientLandingStage::playEndAnimation(bool fast) {
    if (fast && !GameWorld->devMode)
        land();
    else
        queueEnd();
}
// Doesn't land without the whole mine; the time limit then ends the session.
void ClientLandingStage::land() {
    if (std::exchange(ending, true) || !levelStage || !levelStartData || !levelStartData->tileData) return;
    StageManager->activateStage(levelStage, levelStartData);
}
