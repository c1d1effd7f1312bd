// What the keys of the sphere shooter do.
#pragma once

struct Tarrow2Controls {
    virtual ~Tarrow2Controls() = default;
    virtual void ballHit() = 0;
    virtual void ballHold() = 0;
    virtual void ballRelease() = 0;
    virtual void collectHit() = 0;
    virtual void collectHold() = 0;
    virtual void collectRelease() = 0;
    virtual bool wasHolding() const = 0; // it collected until just now: the next press goes on with that
};
