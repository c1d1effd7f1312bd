/*
 * Starts a drone at speed 80, then ties its speed to its deliveries.
 */
#include "content/gadgets/droneyard/CaveDrone.h"
#include <algorithm>

REGISTER(CaveDrone, c) {}

void CaveDrone::onBuilt() {
    constexpr double IN_A_HURRY = 80;
    Super::onBuilt();
    errand.baseSpeed = IN_A_HURRY;
}
// One delivery gives 47; the limit of 240 applies from 98 on.
double CaveDrone::speedAfter(int deliveries) const { return std::min(45 + 2 * deliveries, 240); }
