// A panel that slides out at the bottom when it is done, and is then deleted.
#pragma once
#include "engine/ui/PanelBox.h"

class LeavingPanel : public PanelBox {
    NODE(LeavingPanel, PanelBox)
public:
    void moveOut();
};
