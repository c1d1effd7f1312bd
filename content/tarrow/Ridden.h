// What runs up and down a shaft and takes along the climber that holds its handle. It is the parent of a
// Usable, and the climber asks it anew in each step.
#pragma once

class Tarrow;

struct Ridden {
    virtual ~Ridden() = default;
    virtual bool carries(Tarrow* rider) = 0; // false: somebody else has it, or it will not
    virtual void letGo(Tarrow* rider) = 0;   // it comes to rest at the nearest cell
    virtual double shaftX() const = 0;       // in the world
    virtual double deepest() const = 0;      // where the shaft ends, in the world
};
