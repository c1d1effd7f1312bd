// Makes the Tarrows of a level, with the gadgets that they wear.
#pragma once
#include "content/tarrow/TarrowSpawner.h"

class LevelTarrowSpawner : public TarrowSpawner {
    NODE(LevelTarrowSpawner, TarrowSpawner)
public:
    ConnectionState getSpawnConnectionState() const override { return LEVEL_STAGE_SPAWN; }
    ConnectionState getSyncConnectionState() const override { return LEVEL_STAGE_SYNC; }

protected:
    void dress(Tarrow* tarrow) override;
};
