// What a player's keys ask of the stage that runs, beside moving about.
#pragma once

class Tarrow;

struct PlayerRequests {
    virtual ~PlayerRequests() = default;
    bool pausedByPlayer = false; // such a pause outlasts the pause menu
    virtual void pause(bool byPlayer) = 0;
    virtual void unpause(bool byPlayer) = 0;
    virtual void openPauseMenu(Tarrow* tarrow) = 0;
    virtual void toggleCheats() = 0;
};
