// A panel that sinks out of the picture when it is done, and ends there.
#pragma once
#include "engine/ui/PanelBox.h"

class LeavingPanel : public PanelBox {
    NODE(LeavingPanel, PanelBox)
public:
    void moveOut();
};
