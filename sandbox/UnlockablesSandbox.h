// The choice after a win, under one palette after the other.
#pragma once
#include "engine/ui/Control.h"

class UnlockablesSandbox : public Control {
    NODE(UnlockablesSandbox, Control)
public:
    void onReady() override;

private:
    static void changePalette();
};
