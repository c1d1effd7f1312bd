// Whether nobody has a thing, or only such carriers as let a Tarrow take it.
#pragma once
#include "content/shared/Carrier.h"
#include "content/shared/Carryable.h"
#include <algorithm>

inline bool isFreeToTake(const Carryable& thing) {
    return std::ranges::all_of(thing.carriedBy,
                               [](auto& carrier) { return !carrier || carrier->yieldsToTarrows(); });
}
