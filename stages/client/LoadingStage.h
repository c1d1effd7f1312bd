// Shown on a client while it waits for the host. If the host doesn't answer in time, the client returns to
// the title.
#pragma once
#include "game/stage/Stage.h"
#include "systems/network/Joining.h"

class Timer;

class LoadingStage : public Stage, public JoiningStage {
    NODE(LoadingStage, Stage)
public:
    Kind kind() const override { return Kind::Loading; }
    Timer* timeoutTimer = nullptr;

    void waitForPlayer(bool waits) override;
    void onBuilt() override;
    void beforeStart() override;
    void start() override;
    void frame(double dt) override;
};
