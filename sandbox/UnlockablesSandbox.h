// Shows the choice after a win in one random palette after the other.
#pragma once
#include "engine/ui/Control.h"

class UnlockablesSandbox : public Control {
    NODE(UnlockablesSandbox, Control)
public:
    void onReady() override;

private:
    static void changePalette();
};
