// Tells the player that the files of the progress or a run are damaged. They aren't overwritten, so that the
// player can copy them first.
#pragma once
#include "stages/error/ErrorStage.h"

class SaveErrorStage : public ErrorStage {
    NODE(SaveErrorStage, ErrorStage)
public:
    void onReady() override;
    void build(const StageData& data) override; // `data`: title and text, or nothing for damaged progress

protected:
    void goOn() override;
};
