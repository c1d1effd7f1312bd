// The fuels of a furnace, with the names of their properties.
#pragma once
#include "systems/data/Data.h"
#include <array>

struct Fuel {
    const char *resource, *inventory, *stack, *maxStack, *remaining, *isBurning, *duration, *delay;

    int64_t of(const std::string& teamId, const char* key) const {
        return Data->ofOr(teamId, key, 0).whole();
    }
    // Whether the team has this fuel in stock, and room on the furnace's stack.
    bool canBeAdded(const std::string& teamId) const {
        return of(teamId, inventory) >= 1 && of(teamId, stack) < of(teamId, maxStack);
    }
    // The furnace delays each wave while it burns. How many waves this fuel still delays, including the next
    // one: with the burning lump and the whole stack.
    int64_t waves(const std::string& teamId) const {
        return bool(Data->ofOr(teamId, isBurning, false)) + of(teamId, remaining) +
               of(teamId, stack) * of(teamId, duration);
    }
};
inline constexpr std::array<Fuel, 2> FUELS{{
    {"iron", ".inventory.iron", ".furnace.ironstack", ".furnace.maxironstack",
     ".furnace.remainingcyclesironfuel", ".furnace.isburningiron", ".furnace.ironduration",
     ".furnace.irondelay"},
    {"water", ".inventory.water", ".furnace.waterstack", ".furnace.maxwaterstack",
     ".furnace.remainingcycleswaterfuel", ".furnace.isburningwater", ".furnace.waterduration",
     ".furnace.waterdelay"},
}};
