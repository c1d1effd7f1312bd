#include "systems/audio/AmbienceFade.h"
#include "engine/scene/Tween.h"

REGISTER(AmbienceFade, c) {}

namespace {
constexpr double SILENT = -40, FADE_IN_TIME = 1, FADE_OUT_TIME = 4; // decibels, seconds
} // namespace

void AmbienceFade::start() {
    if (std::exchange(shouldPlay, true)) return;
    setAwake(true); // ambience goes on in a pause
    setVolume(SILENT);
    play();
    fade(0, FADE_IN_TIME);
}
void AmbienceFade::stop() {
    if (!std::exchange(shouldPlay, false)) return;
    fade(SILENT, FADE_OUT_TIME).call([this] { Super::stop(); });
}
Tween& AmbienceFade::fade(double to, double time) {
    if (running) running->kill();
    Tween& next = tween();
    running = &next;
    return next.feed(volume(), to, time, [this](double volume) { setVolume(volume); });
}
