// Shows the keys for looking at the mine after a run, for the device that was used last.
#pragma once
#include "engine/input/InputEvent.h"
#include "gui/popup/SlidingPanel.h"

class MineViewPopup : public SlidingPanel {
    NODE(MineViewPopup, SlidingPanel)
public:
    Signal<> stopMineView; // emitted when it has slid out
    int basePos = 0;       // 0: slides in from below; -1 and 1: from the left or right

    void moveIn();
    void moveOut();
    void updateDevice(const InputEvent& event);
    void hideRevealResourcesContainer();
    void updateForAutoMove();

    void onReady() override;

private:
    std::string lastDevice;
};
