#include "content/gadgets/droneyard/Vavidudi.h"
#include <algorithm>

REGISTER(Vavidudi, c) {}

void Vavidudi::onBuilt() {
    constexpr double IN_A_HURRY = 80;
    Super::onBuilt();
    errand.baseSpeed = IN_A_HURRY;
}
double Vavidudi::speedAfter(int deliveries) const { return std::min(45 + 2 * deliveries, 240); }
