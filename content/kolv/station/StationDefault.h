// The seat of most Kolvs: a chair at the foot of a periscope.
#pragma once
#include "content/kolv/station/KolvStation.h"

class StationDefault : public KolvStation {
    NODE(StationDefault, KolvStation)
public:
    void onBuilt() override;

protected:
    void tarrowEnteredStation() override;
    void tarrowExitedStation() override;
    void waveAlertOn() override;

private:
    void goOn();
    std::string guest; // kind and colour of the seated Tarrow, such as "tarrow1_color0"
    AnimatedSprite* sprite = nullptr;
};
