// The same on a client, which gets the mine from the host.
#pragma once
#include "stages/landing/LandingStage.h"

class ClientLandingStage : public LandingStage {
    NODE(ClientLandingStage, LandingStage)
};
