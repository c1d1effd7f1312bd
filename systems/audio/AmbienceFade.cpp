/*
 * Fades one ambience in and out, with a flag that lets repeated calls pass and one tween slot that
 * both directions share.
 */
#include "systems/audio/AmbienceFade.h"
#include "engine/scene/Tween.h"

REGISTER(AmbienceFade, c) {}

namespace {
constexpr double SILENT_DECIBELS = -40, FADE_IN_SECONDS = 1, FADE_OUT_SECONDS = 4;
} // namespace

void AmbienceFade::start() {
    if (std::exchange(shouldPlay, true)) return;
    setAwake(true); // ambience goes on in a pause
    setVolume(SILENT_DECIBELS);
    play();
    fade(0, FADE_IN_SECONDS);
}
void AmbienceFade::stop() {
    if (!std::exchange(shouldPlay, false)) return;
    fade(SILENT_DECIBELS, FADE_OUT_SECONDS).call([this] { Super::stop(); });
}
Tween& AmbienceFade::fade(double to, double time) {
    if (running) running->kill();
    Tween& next = tween();
    running = &next;
    // Takes the present volume as its start, so a stop during the fade-in sinks from there without
    // a jump.
    return next.feed(volume(), to, time, [this](double volume) { setVolume(volume); });
}
