#include "stages/deviceselection/DeviceSelectionStage.h"

REGISTER(DeviceSelectionStage, c) {}
