/*
 * Counts the seconds without input and, past the limit, plays the films one after another until
 * the last has ended or an input comes. The weak pointer keys tells the two states apart, and
 * waited serves both: idle time without keys, time of the present film with them. Whether by input
 * or after the last film, the end goes through the stopping signal of keys.
 */
#include "stages/title/VideoPlayer.h"
#include "content/tutorials/Film.h"
#include "engine/input/Input.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Surface.h"
#include "systems/options/Options.h"
#include <cmath>

REGISTER(VideoPlayer, c) {}

namespace {
constexpr double FADE_SECONDS = 0.4, FILM_SECONDS = 9;

struct AnyKey : PopupInput {
    NODE(AnyKey, PopupInput)
    bool buttonEvent(const InputEvent& event) override {
        if (event.pressed) close();
        return true;
    }
    bool stickMove(const InputEvent& event) override {
        // The amount counts in either direction: with a dead zone of 0.2, -0.5 closes and 0.1
        // doesn't.
        if (std::fabs(event.value) > Options->gamepadStickDeadZone) close();
        return true;
    }
};
} // namespace
REGISTER(AnyKey, c) {}

void VideoPlayer::onBuilt() {
    for (auto& child : descendant("Films")->children()) films.push_back(as<Film>(child.get()));
    for (Film* film : films) film->pause();
    hide();
}
void VideoPlayer::onReady() {
    auto isTouched = [this] {
        // While films run, waited is the film's time and must not be reset from here.
        if (!keys) waited = 0;
    };
    input().unhandled.connect(this, [isTouched](InputEvent&) { isTouched(); });
    Surface::of(this).focusChanged.connect(this, [isTouched](Control*) { isTouched(); });
}

void VideoPlayer::frame(double dt) {
    waited += dt;
    if (!keys && waited > baseCountdown) return start();
    if (!keys || waited <= FILM_SECONDS) return;
    present + 1 < films.size() ? show(present + 1) : stop();
}

void VideoPlayer::start() {
    keys = PopupInput::makeFor(this);
    keys->stopping.connect(this, [this] {
        waited = 0;
        tween().to(this, "opacity", 0, FADE_SECONDS).call([this] {
            // Paused after the fade, so the film goes on moving while it disappears.
            films[present]->pause();
            hide();
        });
    });
    keys->integrate(parent());
    setOpacity(0);
    // Qualified, because show(size_t) hides the inherited show().
    Control::show();
    tween().to(this, "opacity", 1, FADE_SECONDS);
    show(0);
}
void VideoPlayer::stop() {
    if (keys) keys->close();
}
PopupInput* VideoPlayer::makeKeys(int) { return make<AnyKey>(); }
void VideoPlayer::onInput(InputEvent& event) {
    if (event.kind == InputEvent::Kind::MouseButton) stop();
}

void VideoPlayer::show(size_t number) {
    films[present]->pause();
    present = number;
    waited = 0;
    for (Film* film : films) film->setVisible(film == films[present]);
    films[present]->play();
}
