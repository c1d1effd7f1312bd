// Who can have hold of something: Tarrows, goblins, lifts, drones.
#pragma once
#include <string>

class Carryable;

struct Carrier {
    virtual ~Carrier() = default;
    virtual std::string carryingTeam() const = 0;
    // The registry of drops says so, on every peer. It calls freeCarry(this) of what it lets go.
    virtual void _dropCarryInternal(Carryable* carryable) = 0;
    // As a kunai does: a Tarrow that picks the thing up has it alone.
    virtual bool yieldsToTarrows() const { return false; }
};
