// Vavidudi, the drone that lives in a cave until somebody feeds it. It begins in a hurry, comes down to
// earth, and then learns with each errand.
#pragma once
#include "content/gadgets/droneyard/TransportDrone.h"

class Vavidudi : public TransportDrone {
    NODE(Vavidudi, TransportDrone)
public:
    double speedAfter(int deliveries) const override;
    void onBuilt() override;
};
