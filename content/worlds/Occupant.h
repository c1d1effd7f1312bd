// The interface of a monster for the paths and places of a world.
#pragma once
#include "engine/core/Signal.h"
#include <vector>

struct Occupant {
    virtual ~Occupant() = default;
    Signal<> died, moveFinished;
};

// The monsters that were sent to one place. They are counted until `release` is called or they are gone.
struct Occupants {
    std::vector<Weak<Occupant>> monsters;
    size_t size() const { return size_t(std::ranges::count(monsters, false, &Weak<Occupant>::gone)); }
    void take(Occupant* monster) { monsters.emplace_back(monster); }
    void release(const Occupant* monster) { // removes one entry of this monster
        auto found = std::ranges::find_if(monsters, [&](auto& entry) { return entry.get() == monster; });
        if (found != monsters.end()) monsters.erase(found);
    }
};
