// A monster, as the ways and points of a world see it.
#pragma once
#include "engine/core/Signal.h"
#include <vector>

struct Occupant {
    virtual ~Occupant() = default;
    Signal<> died, move_finished;
};

// Who has been sent to one place. Those that nobody took off stay counted.
struct Occupants {
    std::vector<Weak<Occupant>> monsters;
    size_t size() const { return monsters.size(); }
    void take(Occupant* monster) { monsters.emplace_back(monster); }
    void release(const Occupant* monster) { // one entry of it
        auto found = std::ranges::find_if(monsters, [&](auto& entry) { return entry.get() == monster; });
        if (found != monsters.end()) monsters.erase(found);
    }
};
