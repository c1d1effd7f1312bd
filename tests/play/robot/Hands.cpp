#include "tests/play/robot/Hands.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "engine/ui/Control.h"
#include "game/CameraBase.h"
#include "systems/options/Options.h"

void Hands::settle() {
    for (auto& action : held)
        if (!wanted.contains(action)) input().release(action, device);
    for (auto& action : wanted)
        if (!held.contains(action)) input().press(action, device);
    held = std::exchange(wanted, {});
    for (auto tap = resting.begin(); tap != resting.end();)
        if (--tap->second <= 0)
            tap = resting.erase(tap);
        else
            ++tap;
}

void Hands::aim(Vec2 way, const CameraBase& camera, Vec2 from) const {
    constexpr double POINTER_PIXELS = 80; // the pointer's distance from the player
    if (Options->useGamepad(device)) return input().moveStick(way.normalized(), device, AXIS_RIGHT_X);
    View& view = camera.view();
    input().movePointer(inWindow(view, view.toView(from + way.normalized() * POINTER_PIXELS)));
}

Vec2 inWindow(const View& view, Vec2 place) {
    auto picture = as<Control>(view.parent());
    if (!picture) return place;
    Rect shown = picture->shownArea();
    return shown.position + place * shown.size / view.logicalSize();
}
