// Keeps all players of this machine in one picture.
#pragma once
#include "game/CameraBase.h"

class DeviceSelectionCamera : public CameraBase {
    NODE(DeviceSelectionCamera, CameraBase)
public:
    void frame(double dt) override;
};
