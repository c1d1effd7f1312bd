// Abilities of nodes that follow the game and its runs. Each belongs to a group.
#pragma once
#include "game/PauseListener.h"
#include <string>

struct LevelStartData;

struct StartListener { // "mod_init"
    virtual ~StartListener() = default;
    virtual void modInit() = 0; // progress and options are there, the first stage is not
};
struct LossListener { // "lostL"
    virtual ~LossListener() = default;
    virtual void onGameLost() = 0;
};
struct RunPreparer { // "gamemodes-prepare": may change what a run starts with
    virtual ~RunPreparer() = default;
    virtual void prepareGameMode(const std::string& modeId, LevelStartData& startData) = 0;
};
