// What there is to do in the cabin, and above it the mine as far as the team knows it.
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
