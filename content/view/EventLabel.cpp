#include "content/view/EventLabel.h"
#include "engine/scene/Program.h"
#include "engine/scene/Tween.h"

REGISTER(EventLabel, c) {}

void EventLabel::start(const std::string& text) {
    if (showing) showing->kill();
    setText(text);
    setOpacity(1);
    show();
    showing = &tween()
                   .feed(1, 0, 2, [this](double amount) { shake(amount); })
                   .ease(Easing::Cubic, Way::Out)
                   .withIt()
                   .to(this, "opacity", 0.0, 0.2)
                   .delay(7.5)
                   .withIt()
                   .call([this] { hide(); })
                   .delay(8);
}

void EventLabel::shake(double amount) {
    Random& chance = Program::current->random;
    setScale(Vec2::ONE * (1 + amount * chance.real(-0.4, 0.4)));
    setRotation(amount * chance.real(0, 1) * 0.05);
}
