// The keys of a player in the remote-control cabin: fight, open the upgrades, ride home, get out.
#pragma once
#include "content/kolv/station/SeatInputProcessor.h"

class RemoteControlStation;
class RemoteStationPopup;
class Tarrow;

class RemoteStationInputProcessor : public SeatInputProcessor {
    NODE(RemoteStationInputProcessor, SeatInputProcessor)
public:
    static void startFor(RemoteControlStation* station, Tarrow* tarrow);
    Weak<RemoteControlStation> station;
    Weak<RemoteStationPopup> popup;
    Weak<Tarrow> tarrow;

    void handleStart() override;
    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent&) override { return true; }

protected:
    void giveUpSeat() override;
};
