/*
 * Shows a text with a shake that dies down, then lets it fade by itself or on request. `showing`
 * holds the running tween, and both start and end kill it first, so an earlier fade can't hide a
 * newer text.
 */
#include "content/view/EventLabel.h"
#include "engine/scene/Program.h"
#include "engine/scene/Tween.h"

REGISTER(EventLabel, c) {}

void EventLabel::start(const std::string& text, bool stays) {
    if (showing) showing->kill();
    staying = stays;
    setText(text);
    setOpacity(1);
    show();
    Tween& steps =
        tween().feed(1, 0, 2, [this](double amount) { shake(amount); }).ease(Easing::Cubic, Way::Out);
    if (!stays)
        steps.withIt().to(this, "opacity", 0.0, 0.2).delay(7.5).withIt().call([this] { hide(); }).delay(8);
    showing = &steps;
}
void EventLabel::end() {
    // A text that fades by itself keeps its own timing.
    if (!std::exchange(staying, false)) return;
    if (showing) showing->kill();
    // The killed tween may have stopped in mid-shake; 0 restores scale 1 and no rotation.
    shake(0);
    showing = &tween().to(this, "opacity", 0.0, 0.2).call([this] { hide(); });
}

void EventLabel::shake(double amount) {
    Random& chance = Program::current->random;
    setScale(Vec2::ONE * (1 + amount * chance.real(-0.4, 0.4)));
    setRotation(amount * chance.real(0, 1) * 0.05);
}

// A dark background makes the text readable in front of the sky, lamps and rock.
void EventLabel::draw(Canvas& canvas) const {
    look("panel").drawBox(canvas, area());
    Super::draw(canvas);
}
