// A loop of ambience that fades in and out. `start` and `stop` may be called in every frame.
#pragma once
#include "engine/audio/SoundPlayer.h"

class Tween;

class AmbienceFade : public SoundPlayer {
    NODE(AmbienceFade, SoundPlayer)
public:
    bool shouldPlay = false;
    void start(); // fades in from the beginning, if it isn't playing
    void stop();  // fades out, then ends

private:
    Tween& fade(double to, double time);
    Weak<Tween> running;
};
