/*
 * Shows the next of four pictures at each timeout of an eighth of a second. spin starts the timer
 * and stop halts it.
 */
#include "gui/spinner/LoadingSpinner.h"
#include "engine/scene/Timer.h"
#include "engine/ui/Picture.h"

REGISTER(LoadingSpinner, c) {}

namespace {
constexpr int FRAMES = 4;
constexpr double FRAME_SECONDS = 0.125;
} // namespace

void LoadingSpinner::onBuilt() {
    picture = child<Picture>("TextureRect1");
    timer = child<Timer>("Timer");
    timer->timeout.connect(this, &LoadingSpinner::next);
}
void LoadingSpinner::spin() {
    show();
    timer->start(FRAME_SECONDS);
}
void LoadingSpinner::stop() {
    hide();
    timer->stop();
}
void LoadingSpinner::next() {
    // Runs 1, 2, 3, 0 and round again. stop keeps the index, so the next spin goes on from there.
    index = (index + 1) % FRAMES;
    picture->setPicture(Texture::load("content/monster/walker/monster1_stun" + std::to_string(index)));
}
