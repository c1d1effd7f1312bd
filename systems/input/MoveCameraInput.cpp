/*
 * Turns mouse and keys into moves of a camera and offers the other clicks to subclasses. Mouse
 * events come through handle(), where `rightDown` decides whether a motion drags the camera or
 * goes to mouseMove(). Panning needs no events: frame() asks for the direction held now.
 */
#include "systems/input/MoveCameraInput.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/View.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"

REGISTER(MoveCameraInput, c) {}

bool MoveCameraInput::handle(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (desintegrating) return false;
    switch (event.kind) {
    case Kind::MouseButton: return mouseButton(event);
    case Kind::MouseMotion: return rightDown ? dragRight(event) : mouseMove(event);
    case Kind::Key: return buttonEvent(event);
    default: return false;
    }
}

bool MoveCameraInput::mouseButton(const InputEvent& event) {
    constexpr double LONGEST_CLICK_MOVE_PIXELS = 5;
    if (Options->singleplayerUseGamepad) Options->setUseGamepad(false);
    switch (event.button) {
    case MOUSE_LEFT: return event.pressed ? leftClick(event) : leftClickReleased(event);
    case WHEEL_UP:
    case WHEEL_DOWN:
        if (event.pressed) changeZoom(event.button == WHEEL_UP ? 1.1 : 0.9);
        return true;
    // The first motion after the press sets `dragStart`. A release 5 or more pixels from there
    // ends a drag; one at 3 pixels, or without any motion, is a right click.
    case MOUSE_RIGHT: {
        rightDown = event.pressed;
        auto start = std::exchange(dragStart, {});
        bool dragged = start && start->distanceTo(event.position) >= LONGEST_CLICK_MOVE_PIXELS;
        return event.pressed || dragged || rightClick(event);
    }
    default: return false;
    }
}

bool MoveCameraInput::dragRight(const InputEvent& event) {
    // The motion is taken off again to get the place where the pointer was before it moved.
    if (!dragStart) dragStart = event.position - event.motion;
    if (camera) camera->setPosition(camera->position() - event.motion / camera->zoom());
    return true;
}

Vec2 MoveCameraInput::pointerFromMiddle() const {
    return input().pointer() - camera->view().logicalSize() / 2;
}
void MoveCameraInput::changeZoom(double factor) {
    if (!camera) return;
    Vec2 zoom = camera->zoom() * factor;
    // With the pointer 110 pixels right of the middle, a zoom from 1 to 1.1 adds 110 / 1 - 110 /
    // 1.1 = 10 to the offset. This needs the old zoom, so it comes before setZoom().
    camera->setOffset(camera->offset() + pointerFromMiddle() / camera->zoom() - pointerFromMiddle() / zoom);
    camera->setZoom(zoom);
}

void MoveCameraInput::frame(double dt) {
    constexpr double PAN_SPEED = 400; // pixels a second on the screen
    // Dividing by the zoom keeps the speed on the screen: at zoom 2 the camera moves only 200
    // units a second.
    if (camera)
        camera->setPosition(camera->position() +
                            InputSystem->getInputDirection() * PAN_SPEED * dt / camera->zoom());
}
