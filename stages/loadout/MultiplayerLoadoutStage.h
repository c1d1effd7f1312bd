// Where players choose what a run starts with.
#pragma once
#include "stages/manager/Stage.h"

class MultiplayerLoadoutStage : public Stage {
    NODE(MultiplayerLoadoutStage, Stage)
};
