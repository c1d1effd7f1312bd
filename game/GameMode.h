// The rules of a game mode: an ability of the node `Level->mode`.
#pragma once
#include <string>

struct LevelStartData;

struct GameMode {
    virtual ~GameMode() = default;
    static std::string sceneOf(const std::string& id); // path of a mode's scene, which may not exist
    // On the host, before the mine is made: a copy of the mode's scene is asked, which never enters the tree.
    virtual void prepareRun(LevelStartData& startData);
    virtual void init() {}                                    // called when views, Tarrows and mine exist
    virtual void afterInitialized() {}                        // called when the level is complete
    virtual double getRunWeight(std::string_view teamId) = 0; // strength of the next wave
    virtual void keepRewards() {} // the run is won: save its rewards now, as the run is deleted next
    virtual bool hasEnded() const { return false; }
    bool relicTriggered = false; // the ending has begun and can't be stopped
};
