// An error message for developers.
#pragma once
#include "game/stage/Stage.h"

class DebugErrorStage : public Stage {
    NODE(DebugErrorStage, Stage)
public:
    void build(const StageData& data) override;
};
