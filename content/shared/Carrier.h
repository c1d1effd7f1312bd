// Something that can carry drops: a Tarrow, a goblin, an orb of the lift, or a blade of the third Tarrow.
#pragma once
#include <string>

class Carryable;

struct Carrier {
    virtual ~Carrier() = default;
    virtual std::string carryingTeam() const = 0;
    // `Drops` calls this on every peer. The carrier has to call carryable->freeCarry(this).
    virtual void dropCarryInternal(Carryable* carryable) = 0;
    // True if a Tarrow may take the load away. Only blades that are stuck allow this.
    virtual bool yieldsToTarrows() const { return false; }
};
