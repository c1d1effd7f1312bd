// Makes the Tarrows of the DeviceSelectionStage.
#pragma once
#include "stages/loadout/LoadoutTarrowSpawner.h"

class DeviceSelectionTarrowSpawner : public LoadoutTarrowSpawner {
    NODE(DeviceSelectionTarrowSpawner, LoadoutTarrowSpawner)
public:
    ConnectionState get_spawn_connection_state() const override { return DEVICE_SELECTION_STAGE_SPAWN; }
    ConnectionState get_sync_connection_state() const override { return DEVICE_SELECTION_STAGE_SYNC; }
};
