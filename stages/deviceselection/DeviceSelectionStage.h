// A client that comes into a running level takes over a Tarrow that nobody plays.
#pragma once
#include "game/stage/Stage.h"

class DeviceSelectionStage : public Stage {
    NODE(DeviceSelectionStage, Stage)
public:
    Kind kind() const override { return Kind::DeviceSelection; }
    void build(const StageData& data) override;
    void start() override;

private:
    std::string playerId; // the Tarrow that is free
};
