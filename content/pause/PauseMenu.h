// What a player sees who halts a run: back to it, once more from the start, or away.
#pragma once
#include "engine/ui/PanelBox.h"

class PauseMenu : public PanelBox {
    NODE(PauseMenu, PanelBox)
public:
    int deviceId = -1; // who halted the run plays with it
    Signal<> closed;   // it wants to be
    void onBuilt() override;
    void onReady() override;
    void focusFirst();

private:
    void restart();
    void toTitle();
};
