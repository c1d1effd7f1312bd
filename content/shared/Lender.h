// A carrier from which drones may take drops.
#pragma once

class Carryable;

struct Lender {
    virtual ~Lender() = default;
    virtual bool canDroneDetachCarryable(const Carryable* load) const = 0;
};
