// A camera that shows all players of this machine.
#pragma once
#include "game/CameraBase.h"

class DeviceSelectionCamera : public CameraBase {
    NODE(DeviceSelectionCamera, CameraBase)
public:
    void frame(double dt) override;
};
