// The panel of the cabin in the shaft, from which a miner can use the Kolv's weapons: a map of the mine as
// far as the team knows it, and below it the keys.
#pragma once
#include "content/kolv/station/StationPopup.h"
#include "game/mine/MapData.h"

class RemoteStationPopup : public StationPopup {
    NODE(RemoteStationPopup, StationPopup)
public:
    std::string teamId;
    void onReady() override;

private:
    void setAllowUpgrades(bool allowed);
    void setAllowEmergencyExit(bool allowed);
    void setupMinimap();
    void drawMinimap();
    MapData knownMine() const;

    MapData known;
    bool blinks = false;
};
