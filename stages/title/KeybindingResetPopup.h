// An update has changed the controls, so the player's own begin anew.
#pragma once
#include "gui/LeavingPanel.h"

class KeybindingResetPopup : public LeavingPanel {
    NODE(KeybindingResetPopup, LeavingPanel)
public:
    Signal<> confirmed;
    void onBuilt() override;
    void onReady() override;
};
