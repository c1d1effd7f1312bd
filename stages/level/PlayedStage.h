// A stage in which Tarrows are played: a level, or a room before it. What players open there is the same in
// all.
#pragma once
#include "game/RunStage.h"

class PlayedStage : public RunStage {
    NODE(PlayedStage, RunStage)
public:
    void startBattleInput(Tarrow* tarrow, KolvStation* station, bool exitStationOnStop = false) override;
    void openPauseMenu(Tarrow* tarrow) override;
    virtual void openOver(Node* popup, const Tarrow* tarrow) = 0; // over that player's view alone

protected:
    virtual void pauseClosed();
};
