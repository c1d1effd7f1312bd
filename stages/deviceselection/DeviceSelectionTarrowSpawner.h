// Makes the Tarrows of the DeviceSelectionStage.
#pragma once
#include "stages/loadout/LoadoutTarrowSpawner.h"

// Changes only which connection states the inherited spawner works with: one for spawning the
// Tarrows of this stage, one for syncing them.
class DeviceSelectionTarrowSpawner : public LoadoutTarrowSpawner {
    NODE(DeviceSelectionTarrowSpawner, LoadoutTarrowSpawner)
public:
    ConnectionState getSpawnConnectionState() const override { return DEVICE_SELECTION_STAGE_SPAWN; }
    ConnectionState getSyncConnectionState() const override { return DEVICE_SELECTION_STAGE_SYNC; }
};
