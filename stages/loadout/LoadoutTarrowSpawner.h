// Makes the Tarrows of the hall.
#pragma once
#include "content/tarrow/TarrowSpawner.h"

class LoadoutTarrowSpawner : public TarrowSpawner {
    NODE(LoadoutTarrowSpawner, TarrowSpawner)
public:
    ConnectionState get_spawn_connection_state() const override { return LOADOUT_STAGE_SPAWN; }
    ConnectionState get_sync_connection_state() const override { return LOADOUT_STAGE_SYNC; }
};
