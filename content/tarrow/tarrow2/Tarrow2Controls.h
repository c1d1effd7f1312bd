// The actions of the sphere shooter's keys.
#pragma once

struct Tarrow2Controls {
    virtual ~Tarrow2Controls() = default;
    virtual void ballHit() = 0;
    virtual void ballHold() = 0;
    virtual void ballRelease() = 0;
    virtual void collectHit() = 0;
    virtual void collectHold() = 0;
    virtual void collectRelease() = 0;
    // True if the Tarrow's pull hasn't faded yet. Then a held key continues the pull at once.
    virtual bool wasHolding() const = 0;
};
