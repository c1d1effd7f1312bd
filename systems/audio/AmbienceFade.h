// A loop of ambience that comes and goes softly. Whoever switches it may say so in every frame.
#pragma once
#include "engine/audio/SoundPlayer.h"

class Tween;

class AmbienceFade : public SoundPlayer {
    NODE(AmbienceFade, SoundPlayer)
public:
    bool shouldPlay = false;
    void start(); // from the beginning
    void stop();  // fades, and then rests

private:
    Tween& fade(double to, double time);
    Weak<Tween> running;
};
