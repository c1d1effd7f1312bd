// Lit roofs to fly between. The Tarrow is three times as fast as elsewhere, and loads hardly slow it.
#pragma once
#include "sandbox/shared/SteeredTrial.h"

class City : public SteeredTrial {
    NODE(City, SteeredTrial)
public:
    void onReady() override;
};
