// In the group "pauseL": hears when the game is paused and when it goes on.
#pragma once

struct PauseListener {
    virtual ~PauseListener() = default;
    virtual void pauseChanged() = 0;
};
