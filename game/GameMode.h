// The rules of one way to play: an ability of the node that a level has as its `mode`.
#pragma once
#include <string>

struct GameMode {
    virtual ~GameMode() = default;
    static std::string sceneOf(const std::string& id);        // which may be missing
    virtual void init() {}                                    // views, Tarrows and mine are there
    virtual void afterInitialized() {}                        // the level stands
    virtual double getRunWeight(std::string_view teamId) = 0; // how heavy the next wave will be
    virtual void keepRewards() {} // the run is won: what that opens is written before its save is deleted
    virtual bool hasEnded() const { return false; }
    bool relicTriggered = false; // its end plays, and nothing may halt it
};
