// Makes the Tarrows of the hall.
#pragma once
#include "content/tarrow/TarrowSpawner.h"

// Inherits the spawning and replaces just the two connection states, so that both are those of the
// loadout stage.
class LoadoutTarrowSpawner : public TarrowSpawner {
    NODE(LoadoutTarrowSpawner, TarrowSpawner)
public:
    ConnectionState getSpawnConnectionState() const override { return LOADOUT_STAGE_SPAWN; }
    ConnectionState getSyncConnectionState() const override { return LOADOUT_STAGE_SYNC; }
};
