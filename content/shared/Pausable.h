// What stands still while the game is paused, for those in the group "monster".
#pragma once

struct Pausable {
    virtual ~Pausable() = default;
    virtual void pause() = 0;
    virtual void unpause() = 0;
};
