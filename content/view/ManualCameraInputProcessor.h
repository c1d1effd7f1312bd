// Flies a ManualCamera: the left stick pans, and the triggers zoom. Buttons hold a movement, change the
// speed, or remember a place and come back to it.
#pragma once
#include "content/view/ManualCamera.h"
#include "systems/input/InputProcessor.h"

class ManualCameraInputProcessor : public InputProcessor {
    NODE(ManualCameraInputProcessor, InputProcessor)
public:
    Weak<ManualCamera> cam;
    Vec2 stickTilt, stickMovePersist;
    bool stickMoveLocked = false, zoomLocked = false;
    double zoomChange = 0, zoomPersist = 0, zoomSpeed = 0.1, fixedZoom = 0;
    int speed = 100;
    Vec2 fixedPosition;

    bool stickMove(const InputEvent& event) override;
    bool buttonEvent(const InputEvent& event) override;
    void frame(double dt) override;

private:
    void holdPan();
    void holdZoom();
    void remember();
    void comeBack();
};
