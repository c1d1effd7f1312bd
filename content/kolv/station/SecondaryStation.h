// The Kolv's second seat, in the left cellar room behind a shutter. It is visible only once the team has
// bought it.
#pragma once
#include "content/kolv/station/KolvStation.h"
#include "content/kolv/station/SeatShutter.h"

class SecondaryStation : public KolvStation {
    NODE(SecondaryStation, KolvStation)
public:
    void enable() { setEnabled(true); }
    void disable() { setEnabled(false); }
    void onBuilt() override;

protected:
    void tarrowEnteredStation() override { shutter.open(*getTarrowInStation()); }
    void tarrowExitedStation() override { shutter.close(); }
    void waveAlertOn() override { shutter.flash(); }

private:
    void setEnabled(bool on);
    SeatShutter shutter;
};
