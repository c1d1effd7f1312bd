// Where local players claim their devices.
#pragma once
#include "stages/manager/Stage.h"

class DeviceSelectionStage : public Stage {
    NODE(DeviceSelectionStage, Stage)
};
