// Shows the end of a prestige run without playing one.
#pragma once
#include "engine/ui/Control.h"

class ScoreUploadSandbox : public Control {
    NODE(ScoreUploadSandbox, Control)
public:
    void onReady() override;
};
