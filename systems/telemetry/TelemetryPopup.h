// Asks the player whether the game may use online services.
#pragma once
#include "gui/LeavingPanel.h"
#include "gui/buttons/ReadingTime.h"

class TelemetryPopup : public LeavingPanel {
    NODE(TelemetryPopup, LeavingPanel)
public:
    Signal<> enableOnline, disableOnline;
    void onBuilt() override;
    void onReady() override;

private:
    ReadingTime reading;
};
