// Plays a Mix on the sound device, in a thread of its own.
#pragma once
#include "engine/audio/Mix.h"

class Speaker {
public:
    explicit Speaker(Mix& mix);
    ~Speaker();
    Speaker(const Speaker&) = delete;

private:
    uint32_t device = 0;
};
