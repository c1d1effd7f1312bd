/*
 * Keeps a clock in seconds that `advance` moves while the film is playing, and draws the frame
 * that belongs to it.
 */
#include "engine/render/ClipPlayer.h"

REGISTER(ClipPlayer, c) {
    c.field("film", &ClipPlayer::film)
        .field("autoplay", &ClipPlayer::autoplay)
        .field("loop", &ClipPlayer::loop);
}

double ClipPlayer::length() const { return reel() && reel()->fps > 0 ? reel()->count / reel()->fps : 0; }

void ClipPlayer::onReady() {
    if (autoplay) play();
}

void ClipPlayer::play() {
    time = 0;
    running = true;
    held = false;
}
void ClipPlayer::stop() {
    time = 0;
    running = false;
}

void ClipPlayer::advance(double dt) {
    if (!isPlaying()) return;
    double end = length();
    time += dt;
    if (time < end - 1e-9) return;
    running = loop && end > 0;
    // The 1e-9 carries a time just short of the end over to the next round. `finished` comes last,
    // so a handler may call `play` without its values being overwritten.
    time = running ? std::fmod(time + 1e-9, end) : end;
    finished();
}

void ClipPlayer::draw(Canvas& canvas) const {
    if (!reel()) return;
    // At the end, time times fps equals the count, so the clamp holds the last frame.
    int frame = clamp(int(time * reel()->fps + 1e-6), 0, reel()->count - 1);
    show(canvas, film->texture, film->frameRect(reel()->first + frame));
}
