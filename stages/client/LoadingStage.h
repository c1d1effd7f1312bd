// A client waits here for what the host decides.
#pragma once
#include "stages/manager/Stage.h"

class LoadingStage : public Stage {
    NODE(LoadingStage, Stage)
};
