// Whether a Tarrow may take a drop: it has no carriers, or only some that allow it.
#pragma once
#include "content/shared/Carrier.h"
#include "content/shared/Carryable.h"
#include <algorithm>

inline bool isFreeToTake(const Carryable& thing) {
    return std::ranges::all_of(thing.carriedBy,
                               [](auto& carrier) { return !carrier || carrier->yieldsToTarrows(); });
}
