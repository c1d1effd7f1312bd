// Shows the keys that choose a panel: those of the keyboard, of gamepads or both, depending on what the
// players at this machine use.
#pragma once
#include "engine/ui/LineBox.h"

class ChooseKeys : public RowBox {
    NODE(ChooseKeys, RowBox)
public:
    void onReady() override { showUsed(); }
    void frame(double) override { showUsed(); }

private:
    void showUsed();
};
