// Lit roofs to fly between, three times as fast as elsewhere and hardly slowed by what one tows.
#pragma once
#include "sandbox/shared/SteeredTrial.h"

class City : public SteeredTrial {
    NODE(City, SteeredTrial)
public:
    void onReady() override;
};
