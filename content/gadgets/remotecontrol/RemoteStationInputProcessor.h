// What a player can do in the cabin: fight, buy, rush home, get out.
#pragma once
#include "systems/input/InputProcessor.h"

class RemoteControlStation;
class RemoteStationPopup;
class Tarrow;

class RemoteStationInputProcessor : public InputProcessor {
    NODE(RemoteStationInputProcessor, InputProcessor)
public:
    RemoteStationInputProcessor() { stopSuccessors = false; }
    static void startFor(RemoteControlStation* station, Tarrow* tarrow);
    Weak<RemoteControlStation> station;
    Weak<RemoteStationPopup> popup;
    Weak<Tarrow> tarrow;

    void handleStart() override;
    void handleStop() override;
    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent&) override { return true; }

private:
    void leave();
    bool stopped = false;
};
