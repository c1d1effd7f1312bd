// A second seat in the left cellar, behind a shutter. It is there only once the team has bought it.
#pragma once
#include "content/kolv/station/KolvStation.h"

class SecondaryStation : public KolvStation {
    NODE(SecondaryStation, KolvStation)
public:
    void enable() { setEnabled(true); }
    void disable() { setEnabled(false); }
    void onBuilt() override;

protected:
    void tarrowEnteredStation() override;
    void tarrowExitedStation() override;
    void waveAlertOn() override;

private:
    void setEnabled(bool on);
    void onFrame(int frame);
    void goOn();
    AnimatedSprite *sprite = nullptr, *guest = nullptr;
    Node2D* background = nullptr;
};
