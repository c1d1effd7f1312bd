// The files that keep what the player has reached, or a run, are damaged. Nothing is written over: first the
// player may move to safety.
#pragma once
#include "stages/error/ErrorStage.h"

class SaveErrorStage : public ErrorStage {
    NODE(SaveErrorStage, ErrorStage)
public:
    void onReady() override;
    void build(const StageData& data) override; // [title, text]; none: those of the progress

protected:
    void goOn() override;
};
