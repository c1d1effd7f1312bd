/*
 * Turns pointer positions and the left and right actions into a value, and draws that value as a
 * knob on a track. Both setters pass through fitting, which applies the steps and limits.
 */
#include "engine/ui/Slider.h"
#include "engine/input/Input.h"

REGISTER(Slider, c) {
    c.field("lowest", &Slider::lowest)
        .field("highest", &Slider::highest)
        .field("step", &Slider::step)
        .field("value", &Slider::value, &Slider::setValueSilently);
}

Slider::Slider() {
    focusable = true;
    mouse = Mouse::Take;
}

double Slider::fitting(double value) const {
    // Steps count from `lowest`: with `lowest` 1 and `step` 2, 4.2 becomes 5. The clamp follows
    // because rounding can pass `highest`.
    if (step > 0) value = lowest + std::round((value - lowest) / step) * step;
    return clamp(value, lowest, highest);
}
void Slider::setValue(double value) {
    double wanted = fitting(value);
    if (std::exchange(now, wanted) != wanted) changed(now);
}

void Slider::onInput(InputEvent& event) {
    if (event.isMouse()) {
        if (event.button == MOUSE_LEFT && event.kind == InputEvent::Kind::MouseButton)
            dragged = event.pressed;
        // The middle of the knob follows the pointer: at width 210 with a knob of 10, position 105
        // gives half the range.
        double knob = look("knob").boxSize().x, way = std::max(1.0, size().x - knob);
        if (dragged) setValue(lowest + (event.position.x - knob / 2) / way * (highest - lowest));
        event.handled = dragged;
        return;
    }
    for (auto [action, way] : {std::pair("ui_left", -1), std::pair("ui_right", 1)})
        if (input().begins(event, action) || (event.repeat && input().belongs(event, action))) {
            setValue(now + way * (step > 0 ? step : (highest - lowest) / 20));
            // Also set at a limit, where the value stays the same, so that the focus doesn't move
            // on to a neighbour.
            event.handled = true;
        }
}

Vec2 Slider::contentSize(double) const { return look("knob").boxSize(); }

void Slider::draw(Canvas& canvas) const {
    Vec2 room = size(), knob = look("knob").boxSize();
    double share = highest > lowest ? (now - lowest) / (highest - lowest) : 0;
    double at = std::floor((room.x - knob.x) * share), height = look("track").boxSize().y;
    Rect track(0, std::floor((room.y - height) / 2), room.x, height);
    look("track").drawBox(canvas, track);
    // The filled part ends beneath the middle of the knob.
    track.size.x = float(at + knob.x / 2);
    look("filled").drawBox(canvas, track);
    look(hasFocus() || isHovered() ? "knobFocus" : "knob")
        .drawBox(canvas, {{at, std::floor((room.y - knob.y) / 2)}, knob});
}
