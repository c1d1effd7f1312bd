// Abilities of nodes that follow the game and its runs. Each belongs to a group.
#pragma once
#include <string>

struct LevelStartData;

struct StartListener { // "mod_init"
    virtual ~StartListener() = default;
    virtual void modInit() = 0; // progress and options are there, the first stage is not
};
struct PauseListener { // "pauseL"
    virtual ~PauseListener() = default;
    virtual void pauseChanged() = 0;
};
struct LossListener { // "lostL"
    virtual ~LossListener() = default;
    virtual void onGameLost() = 0;
};
struct TarrowsChangedListener { // "tarrows-changed-listener": one came, left or changed its player
    virtual ~TarrowsChangedListener() = default;
    virtual void tarrows_changed() = 0;
};
struct RunPreparer { // "gamemodes-prepare": may change what a run starts with
    virtual ~RunPreparer() = default;
    virtual void prepareGameMode(const std::string& modeId, LevelStartData& startData) = 0;
};
