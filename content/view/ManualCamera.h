// A camera that nobody follows with: developers fly it from a gamepad.
#pragma once
#include "game/CameraBase.h"

class ManualCamera : public CameraBase {
    NODE(ManualCamera, CameraBase)
public:
    double zoomStagePx = 4;
    void init();
    void zoomTo(double) {} // whoever flies it decides
    void frame(double dt) override { process_shake(dt); }
};
