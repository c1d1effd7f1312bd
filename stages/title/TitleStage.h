// The main menu. After a session it says why that one ended.
#pragma once
#include "stages/manager/Stage.h"

class TitleStage : public Stage {
    NODE(TitleStage, Stage)
public:
    std::string message, additionalMessage; // text keys; empty if there is nothing to say
    void build(const StageData& data) override;
};
