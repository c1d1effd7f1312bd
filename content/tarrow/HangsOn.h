// A Tarrow that would fall while its player is busy in a panel, but can hang on by itself.
#pragma once

struct HangsOn {
    virtual ~HangsOn() = default;
    virtual void autoHookHang() = 0; // called on the player's peer, before a panel takes the keys
};
