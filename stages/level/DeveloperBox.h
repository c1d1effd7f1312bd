// For developers: buttons in a level that mute sounds or switch to full screen, and a key that hides the
// interface. F5 switches all lamps off or on, also in builds for players.
#pragma once
#include "engine/ui/LineBox.h"

class DeveloperBox : public RowBox {
    NODE(DeveloperBox, RowBox)
public:
    void onBuilt() override;
    void frame(double dt) override;

private:
    void mute();
    void switchMode();
    void showInterface(bool shown);
    bool isInterfaceShown = true;
};
