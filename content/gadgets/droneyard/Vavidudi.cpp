/*
 * Sets one drone's first speed and its speed after a number of deliveries.
 */
#include "content/gadgets/droneyard/Vavidudi.h"
#include <algorithm>

REGISTER(Vavidudi, c) {}

void Vavidudi::onBuilt() {
    constexpr double FIRST_SPEED = 80;
    Super::onBuilt();
    errand.baseSpeed = FIRST_SPEED;
}
// One delivery gives 47, 18 give 81, and from 98 on it stays at 240.
double Vavidudi::speedAfter(int deliveries) const { return std::min(45 + 2 * deliveries, 240); }
