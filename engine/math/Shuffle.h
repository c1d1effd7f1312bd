// Mixes a list in place. The same seed gives the same order on every peer. A list of one entry draws no
// random number.
#pragma once
#include "engine/math/Random.h"
#include <utility>

template <class List> void shuffle(List& list, Random& random) {
    for (size_t i = std::size(list); i-- > 1;) std::swap(list[i], list[random.whole() % (i + 1)]);
}
