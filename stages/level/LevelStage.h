// A run.
#pragma once
#include "game/GameWorld.h"
#include "stages/manager/Stage.h"

class LevelStage : public Stage {
    NODE(LevelStage, Stage)
public:
    std::vector<std::string> presentPlayerIds; // whose Tarrows have been there already
    bool is_level_built = false;
    Signal<> level_built;
    void checkForGroupPause() {}
    void remote_set_upgrade_data(const Dict& upgradeData) { GameWorld->setUpgradeData(upgradeData); }
};
