// A panel that slides in after a short delay, and out again by itself or when moveOut is called.
#pragma once
#include "gui/popup/SlidingPanel.h"

class SimplePopupMover : public SlidingPanel {
    NODE(SimplePopupMover, SlidingPanel)
public:
    void moveIn(double moveOutAfter = 0); // seconds; 0: the panel stays
    void moveOut();                       // also deletes the panel
    void onReady() override;
};
