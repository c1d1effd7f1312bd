// Goblins take drops on their backs, where nothing else meets them.
#pragma once
#include "content/shared/Carrier.h"
#include <cstdint>

struct GoblinCarrier : Carrier {
    virtual int64_t goblinId() const = 0;
    virtual void _set_carried_resource_uid(int uid) = 0; // -1: none
};

void putOnBack(Carryable& drop, GoblinCarrier& goblin); // on this peer alone

// Below a team's Kolv.
struct GoblinManager {
    virtual ~GoblinManager() = default;
    virtual GoblinCarrier* findGoblin(int64_t id) const = 0;
};
