// How to look over the mine after a run, with the keys or buttons of the device that was used last.
#pragma once
#include "engine/input/InputEvent.h"
#include "gui/popup/SlidingPanel.h"

class MineViewPopup : public SlidingPanel {
    NODE(MineViewPopup, SlidingPanel)
public:
    Signal<> stop_mine_view; // it has slid out: the stage goes on
    int basePos = 0;         // it comes from below; -1 and 1: from the left or right

    void moveIn();
    void moveOut();
    void updateDevice(const InputEvent& event);
    void hideRevealResourcesContainer();
    void updateForAutoMove();

    void onReady() override;

private:
    std::string _lastDevice;
};
