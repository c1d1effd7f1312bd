// The sound device, through SDL: it asks a mix for samples, on a thread of its own.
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
