// A carrier that lets drones have some of what it holds.
#pragma once

class Carryable;

struct Lender {
    virtual ~Lender() = default;
    virtual bool canDroneDetachCarryable(const Carryable* load) const = 0;
};
