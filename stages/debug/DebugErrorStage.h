// Tells developers what went wrong.
#pragma once
#include "game/stage/Stage.h"

class DebugErrorStage : public Stage {
    NODE(DebugErrorStage, Stage)
public:
    void build(const StageData& data) override;
};
