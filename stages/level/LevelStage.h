// A run.
#pragma once
#include "stages/manager/Stage.h"

class LevelStage : public Stage {
    NODE(LevelStage, Stage)
public:
    std::vector<std::string> presentPlayerIds; // whose Tarrows have been there already
};
