// A panel that slides in a little after it was asked to, and out again after a time or when told.
#pragma once
#include "gui/popup/SlidingPanel.h"

class SimplePopupMover : public SlidingPanel {
    NODE(SimplePopupMover, SlidingPanel)
public:
    void moveIn(double moveOutAfter = 0); // seconds; 0: it stays
    void moveOut();                       // then it is freed
    void onReady() override;
};
