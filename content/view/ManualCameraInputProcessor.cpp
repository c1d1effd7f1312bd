/*
 * Lets a gamepad fly a camera. Events only store tilt, zoom change and speeds, which frame applies
 * over time, so a held stick keeps moving without new events. A pan and a zoom can each be
 * recorded and replayed hands-free, and one position with its zoom can be remembered.
 */
#include "content/view/ManualCameraInputProcessor.h"
#include "systems/audio/Audio.h"
#include "systems/options/Options.h"

REGISTER(ManualCameraInputProcessor, c) {}

bool ManualCameraInputProcessor::stickMove(const InputEvent& event) {
    if (event.axis != AXIS_LEFT_X && event.axis != AXIS_LEFT_Y) return false;
    // Squaring with the sign kept gives finer control at small tilts. The zone applies to the
    // square: with 0.2, a tilt of 0.4 gives 0.16 and counts as 0, while 0.5 gives 0.05.
    double zone = Options->gamepadStickDeadZone, value = event.value * std::abs(event.value);
    float& part = event.axis == AXIS_LEFT_X ? stickTilt.x : stickTilt.y;
    part = std::abs(value) < zone ? 0 : float(value - sign(value) * zone);
    return true;
}

bool ManualCameraInputProcessor::buttonEvent(const InputEvent& event) {
    if (event.kind == InputEvent::Kind::PadAxis) {
        // Half a pull gives 4, a full one 16. A released trigger reports 0 and so ends the zoom.
        double pull = 4 * event.value;
        if (event.axis == AXIS_RT) zoomChange = -pull * pull;
        if (event.axis == AXIS_LT) zoomChange = pull * pull;
        return true;
    }
    if (event.kind != InputEvent::Kind::PadButton) return false;
    if (!event.pressed) return true;
    switch (event.button) {
    case PAD_A: holdPan(); break;
    case PAD_X: holdZoom(); break;
    case PAD_BACK: remember(); break;
    case PAD_GUIDE: comeBack(); break;
    case PAD_DOWN: speed += 20; break;
    case PAD_LEFT: speed -= 20; break;
    case PAD_RIGHT: zoomSpeed -= 0.02; break;
    case PAD_RIGHT + 1: zoomSpeed += 0.02; break; // a button that only some gamepads have
    }
    return true;
}

// Pressed with the stick tilted, it records that tilt; pressed with the stick at rest, it starts
// the recorded pan, if there is one. While the pan runs, a press just stops it, whatever the stick
// does.
void ManualCameraInputProcessor::holdPan() {
    if (stickMoveLocked)
        stickMoveLocked = false;
    else if (stickTilt != Vec2()) {
        Audio->sound("alarm");
        stickMovePersist = stickTilt;
    } else
        stickMoveLocked = stickMovePersist != Vec2();
}
void ManualCameraInputProcessor::holdZoom() {
    if (zoomLocked)
        zoomLocked = false;
    else if (zoomChange != 0) {
        Audio->sound("alarm");
        zoomPersist = zoomChange;
    } else
        zoomLocked = zoomPersist != 0;
}
void ManualCameraInputProcessor::remember() {
    if (!cam) return;
    Audio->sound("alarm");
    fixedZoom = cam->zoom().x;
    fixedPosition = cam->position();
}
void ManualCameraInputProcessor::comeBack() {
    // A zoom of 0 means that nothing has been remembered.
    if (!cam || fixedZoom == 0) return;
    cam->setPosition(fixedPosition);
    cam->setZoom(Vec2::ONE * fixedZoom);
}

void ManualCameraInputProcessor::frame(double dt) {
    if (!cam) return;
    // The live stick adds to the replayed pan, so the path can be corrected on the way.
    Vec2 pan = stickTilt + (stickMoveLocked ? stickMovePersist : Vec2());
    double change = zoomChange + (zoomLocked ? zoomPersist : 0);
    cam->setPosition(cam->position() + pan * speed * dt);
    cam->setZoom(cam->zoom() + Vec2::ONE * change * dt * zoomSpeed);
}
