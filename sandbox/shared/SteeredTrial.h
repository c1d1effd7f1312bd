// A Tarrow that one steers from the first moment on, and a camera that goes along.
#pragma once
#include "content/tarrow/TarrowTrial.h"

class SteeredTrial : public TarrowTrial {
    NODE(SteeredTrial, TarrowTrial)
public:
    double zoom = 4;
    void onReady() override;
};
