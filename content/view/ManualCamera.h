// A camera that follows no Tarrow: developers steer it with a gamepad.
#pragma once
#include "game/CameraBase.h"

class ManualCamera : public CameraBase {
    NODE(ManualCamera, CameraBase)
public:
    double zoomStagePx = 4;
    void init();
    void zoomTo(double) {} // does nothing, as the developer controls the zoom
    void frame(double dt) override { processShake(dt); }
};
