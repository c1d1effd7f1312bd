// The files that keep what the player has reached are damaged. Nothing is written over: first the player may move
// to safety.
#pragma once
#include "stages/error/ErrorStage.h"

class SaveErrorStage : public ErrorStage {
    NODE(SaveErrorStage, ErrorStage)
public:
    void onReady() override;

protected:
    void goOn() override;
};
