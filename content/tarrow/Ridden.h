// Something that moves up and down a shaft and takes along the Tarrow that holds its handle. The handle is
// its child, a Usable. In each step the Tarrow calls `carries` to learn whether the ride goes on.
#pragma once

class Tarrow;

struct Ridden {
    virtual ~Ridden() = default;
    virtual bool carries(Tarrow* rider) = 0; // false ends the ride: another player may hold the thing
    virtual void letGo(Tarrow* rider) = 0;   // ends the ride: the thing stops at the nearest cell
    virtual double shaftX() const = 0;       // x of the shaft in the world
    virtual double deepest() const = 0;      // y of the shaft's end in the world
};
