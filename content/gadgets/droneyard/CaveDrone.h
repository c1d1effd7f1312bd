// The drone that lives in a cave, until somebody feeds it. It begins in a hurry, comes down to earth, and
// then learns with each errand.
#pragma once
#include "content/gadgets/droneyard/TransportDrone.h"

class CaveDrone : public TransportDrone {
    NODE(CaveDrone, TransportDrone)
public:
    double speedAfter(int deliveries) const override;
    void onBuilt() override;
};
