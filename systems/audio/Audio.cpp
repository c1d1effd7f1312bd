#include "systems/audio/Audio.h"
#include "engine/audio/Mixer.h"

REGISTER(AudioService, c) {}

void AudioService::enableDelayEffect(std::string_view bus, bool enabled) {
    for (auto& effect : mixer().bus(bus).effects)
        if (effect.kind == Effect::Kind::Delay) effect.on = enabled;
}
