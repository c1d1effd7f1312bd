/*
 * Turns what a robot asks for in a step into input. Requests gather in `wanted`, and settle()
 * compares them with `held` from the step before, so that only changes are sent. Aiming moves
 * either a stick or the pointer, and the pointer then decides whether a Tarrow's action goes out
 * as a mouse click.
 */
#include "tests/play/robot/Hands.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "engine/ui/Control.h"
#include "game/CameraBase.h"
#include "systems/options/Options.h"
#include <algorithm>

// A Tarrow throws toward the pointer only with a mouse button. With a key it throws where it is steered.
void Hands::send(const std::string& action, bool pressed) {
    auto& bindings = input().bindings(action);
    auto button = std::ranges::find(bindings, Binding::Kind::MouseButton, &Binding::kind);
    bool canClick = pointer && button != bindings.end() && action.starts_with("tarrow");
    // A release takes the same way as its press: erase() gives 0 for an action that wasn't pressed
    // with the mouse.
    if (pressed ? !canClick : byMouse.erase(action) == 0)
        return pressed ? input().press(action, device) : input().release(action, device);
    if (pressed) byMouse.insert(action);
    input().push({.kind = InputEvent::Kind::MouseButton,
                  .pressed = pressed,
                  .button = button->code,
                  .position = pointer.value_or(Vec2())});
}

void Hands::settle() {
    for (auto& action : held)
        if (!wanted.contains(action)) send(action, false);
    for (auto& action : wanted)
        if (!held.contains(action)) send(action, true);
    // This also empties `wanted`, so an action that isn't asked for again is released next time.
    held = std::exchange(wanted, {});
    // The step of the tap counts too: after 12 calls the entry is gone, and the next step may tap
    // again.
    for (auto tap = resting.begin(); tap != resting.end();)
        if (--tap->second <= 0)
            tap = resting.erase(tap);
        else
            ++tap;
}

void Hands::aim(Vec2 way, const CameraBase& camera, Vec2 from) {
    constexpr double POINTER_PIXELS = 80; // the pointer's distance from the player
    if (Options->useGamepad(device)) return input().moveStick(way.normalized(), device, AXIS_RIGHT_X);
    View& view = camera.view();
    pointer = inWindow(view, view.toView(from + way.normalized() * POINTER_PIXELS));
    input().movePointer(*pointer);
}

Vec2 inWindow(const View& view, Vec2 place) {
    auto picture = as<Control>(view.parent());
    if (!picture) return place;
    Rect shown = picture->shownArea();
    return shown.position + place * shown.size / view.logicalSize();
}
