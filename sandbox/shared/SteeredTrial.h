// A scene with a Tarrow that can be steered at once, and a camera that follows it.
#pragma once
#include "content/tarrow/TarrowTrial.h"

class SteeredTrial : public TarrowTrial {
    NODE(SteeredTrial, TarrowTrial)
public:
    double zoom = 4;
    void onReady() override;
};
