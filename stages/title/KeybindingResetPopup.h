// Tells the player that an update has reset the keys and buttons.
#pragma once
#include "gui/LeavingPanel.h"

class KeybindingResetPopup : public LeavingPanel {
    NODE(KeybindingResetPopup, LeavingPanel)
public:
    Signal<> confirmed;
    void onBuilt() override;
    void onReady() override;
};
