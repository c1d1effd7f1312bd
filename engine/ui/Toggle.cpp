/*
 * Switches toggles on and off, clearing the rest of an exclusive group through `setOn`, and draws
 * check boxes with a tick left of the text.
 */
#include "engine/ui/Toggle.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Interface.h"

REGISTER(Toggle, c) {
    c.field("exclusive", &Toggle::exclusive).field("on", &Toggle::isOn, &Toggle::setOnSilently);
}
REGISTER(CheckBox, c) {}

void Toggle::setOn(bool value) {
    if (on == value) return;
    if (value && !exclusive.empty()) // the toggle that goes off sends `changed` first
        for (Control* control : std::vector(ui().all())) {
            auto other = as<Toggle>(control);
            if (other && other != this && other->exclusive == exclusive && other->sceneRoot() == sceneRoot())
                other->setOn(false);
        }
    on = value;
    changed(on);
}

void Toggle::act() {
    // With a group name this is true even when on, so a press can't switch the toggle off.
    setOn(!on || !exclusive.empty());
    Super::act();
}

constexpr double TICK_GAP = 12; // pixels between box and text

Sides CheckBox::padding() const {
    Sides sides = Super::padding();
    sides.left += float(look("ticked").boxSize().x + TICK_GAP);
    return sides;
}
Vec2 CheckBox::contentSize(double width) const {
    return Super::contentSize(width).max({0, look("ticked").boxSize().y + Super::padding().sum().y});
}

void CheckBox::draw(Canvas& canvas) const {
    Super::draw(canvas);
    Vec2 tick = look("ticked").boxSize();
    // Uses the base padding, as the overridden one already includes the tick. Height 30 and tick
    // 17 give y 6, a whole pixel.
    Vec2 at(Super::padding().left, std::floor((size().y - tick.y) / 2));
    look(isOn() ? "ticked" : "unticked").drawBox(canvas, {at, tick});
}
