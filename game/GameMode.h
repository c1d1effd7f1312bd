// The rules of a game mode: an ability of the node `Level->mode`.
#pragma once
#include <string>

struct LevelStartData;

struct GameMode {
    virtual ~GameMode() = default;
    static std::string sceneOf(const std::string& id); // path of a mode's scene, which may not exist
    // Changes the start data before the mine is made. Only called on the host, and on a copy of the mode's
    // scene that never enters the tree.
    virtual void prepareRun(LevelStartData& startData);
    virtual void init() {}                                    // called when views, Tarrows and mine exist
    virtual void afterInitialized() {}                        // called when everything is in the level
    virtual double getRunWeight(std::string_view teamId) = 0; // the basis for the strength of the next wave
    virtual void keepRewards() {} // called after a win: save the rewards now, as the run is deleted next
    virtual bool hasEnded() const { return false; }
    bool relicTriggered = false; // true: the Kolv fell with the relic at home, and a bomb ends the run
};
