// The hull complains as long as little is left of its health.
#pragma once
#include "engine/audio/SoundPlayer.h"

class HullCreak : public SoundPlayer {
    NODE(HullCreak, SoundPlayer)
public:
    void frame(double dt) override;

private:
    double rest = 0; // seconds until the next one
};
