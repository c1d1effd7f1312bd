/*
 * Turns page buttons and stick movement into one axis value and scrolls by it in each frame.
 * Events only store the value, so scrolling goes on while a button or the stick is held, until a
 * release or a centred stick sets it to 0.
 */
#include "systems/input/ControllerScrollInputProcessor.h"
#include "engine/input/Input.h"
#include "engine/ui/ScrollBox.h"
#include "systems/options/Options.h"

REGISTER(ControllerScrollInputProcessor, c) {}

void ControllerScrollInputProcessor::setAxis(double value) {
    axis = std::abs(value) >= Options->gamepadStickDeadZone ? value : 0;
}

bool ControllerScrollInputProcessor::buttonEvent(const InputEvent& event) {
    for (auto [action, way] : {std::pair("ui_page_down", 1), {"ui_page_up", -1}})
        if (input().belongs(event, action)) {
            setAxis(event.pressed ? way : 0);
            return true;
        }
    return Super::buttonEvent(event);
}

bool ControllerScrollInputProcessor::stickMove(const InputEvent& event) {
    if (!input().belongs(event, "ui_page_down") && !input().belongs(event, "ui_page_up"))
        return Super::stickMove(event);
    setAxis(event.value);
    return true;
}

void ControllerScrollInputProcessor::frame(double dt) {
    constexpr double FASTEST_SCROLL = 1000; // pixels a second
    // Squaring makes small tilts slow, and `sign` restores the direction lost by it: an axis of
    // -0.5 scrolls up at 250 pixels a second.
    if (axis != 0 && scrollTarget)
        scrollTarget->setScroll(scrollTarget->scroll() +
                                Vec2(0, sign(axis) * axis * axis * FASTEST_SCROLL * dt));
}
