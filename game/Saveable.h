// In the group "saveable": a part of the saved run. The save keeps class, place and team by itself.
#pragma once
#include "engine/core/Value.h"

struct Saveable {
    virtual ~Saveable() = default;
    virtual Dict serialize() const = 0;
    virtual void deserialize(const Dict& data) = 0; // once it stands in the tree
};
