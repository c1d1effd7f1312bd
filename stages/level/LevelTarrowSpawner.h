// Makes the Tarrows of a level, with all upgrades of their suits.
#pragma once
#include "content/tarrow/TarrowSpawner.h"

class LevelTarrowSpawner : public TarrowSpawner {
    NODE(LevelTarrowSpawner, TarrowSpawner)
public:
    ConnectionState get_spawn_connection_state() const override { return LEVEL_STAGE_SPAWN; }
    ConnectionState get_sync_connection_state() const override { return LEVEL_STAGE_SYNC; }

protected:
    void dress(Tarrow* tarrow) override;
};
