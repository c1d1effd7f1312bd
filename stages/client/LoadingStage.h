// A client waits here for what the host decides next, but not for ever.
#pragma once
#include "game/stage/Stage.h"

class Timer;

class LoadingStage : public Stage {
    NODE(LoadingStage, Stage)
public:
    Timer* timeoutTimer = nullptr;

    void onBuilt() override;
    void beforeStart() override;
    void start() override;
};
