// Base of stages with Tarrows: the level and the rooms before it. It has the menus that players can open in
// all of them.
#pragma once
#include "game/RunStage.h"

class PlayedStage : public RunStage {
    NODE(PlayedStage, RunStage)
public:
    void startBattleInput(Tarrow* tarrow, KolvStation* station, bool exitStationOnStop = false) override;
    void openPauseMenu(Tarrow* tarrow) override;
    virtual void openOver(Node* popup, const Tarrow* tarrow) = 0; // over the view of the Tarrow's player

protected:
    virtual void pauseClosed();
};
