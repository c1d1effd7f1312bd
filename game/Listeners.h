// Abilities for nodes that react to events of the game. The node must also join the group named beside each.
#pragma once
#include <string>

struct LevelStartData;

struct StartListener { // group "mod_init"
    virtual ~StartListener() = default;
    virtual void modInit() = 0; // progress is loaded, but there are no options and no stage yet
};
struct PauseListener { // group "pauseL"
    virtual ~PauseListener() = default;
    virtual void pauseChanged() = 0;
};
struct LossListener { // group "lostL"
    virtual ~LossListener() = default;
    virtual void onGameLost() = 0;
};
struct TarrowsChangedListener { // group "tarrows-changed-listener": a Tarrow came, left or got another player
    virtual ~TarrowsChangedListener() = default;
    virtual void tarrowsChanged() = 0;
};
struct RunPreparer { // group "gamemodes-prepare": can change the start data of a run
    virtual ~RunPreparer() = default;
    virtual void prepareGameMode(const std::string& modeId, LevelStartData& startData) = 0;
};
