// A run.
#pragma once
#include "stages/manager/Stage.h"

class LevelStage : public Stage {
    NODE(LevelStage, Stage)
};
