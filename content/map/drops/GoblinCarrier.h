// Goblins carry drops on their backs. Such drops collide with nothing.
#pragma once
#include "content/shared/Carrier.h"
#include <cstdint>

struct GoblinCarrier : Carrier {
    virtual int64_t goblinId() const = 0;
    virtual void setCarriedResourceUid(int uid) = 0; // -1: none
};

void putOnBack(Carryable& drop, GoblinCarrier& goblin); // changes this peer only

// Finds a team's goblins. It is the child "Goblins" of the team's Kolv.
struct GoblinManager {
    virtual ~GoblinManager() = default;
    virtual GoblinCarrier* findGoblin(int64_t id) const = 0;
};
