// Vavidudi, the drone that lives in a cave until a player feeds it. It starts fast, soon slows down, and then
// gets faster with each delivery.
#pragma once
#include "content/gadgets/droneyard/TransportDrone.h"

class Vavidudi : public TransportDrone {
    NODE(Vavidudi, TransportDrone)
public:
    double speedAfter(int deliveries) const override;
    void onBuilt() override;
};
