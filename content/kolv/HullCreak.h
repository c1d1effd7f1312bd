// The hull complains as long as little is left of its health.
#pragma once
#include "systems/audio/Sound.h"

class HullCreak : public Sound {
    NODE(HullCreak, Sound)
public:
    void onEnter() override;
    void frame(double dt) override;

private:
    double rest = 0; // seconds until the next one
};
