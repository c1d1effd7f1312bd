// Creaking sounds of the hull while the Kolv has little health left.
#pragma once
#include "systems/audio/Sound.h"

class HullCreak : public Sound {
    NODE(HullCreak, Sound)
public:
    void onEnter() override;
    void frame(double dt) override;

private:
    double rest = 0; // seconds until the next creak
};
