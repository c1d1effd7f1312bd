// Shows the key that chooses a panel. Each view shows that of its own player; a view of several players shows
// those of keyboard and gamepads if both are used.
#pragma once
#include "engine/ui/Container.h"

class ChooseKeys : public CentreBox {
    NODE(ChooseKeys, CentreBox)
public:
    void onReady() override { showUsed(); }
    void frame(double) override { showUsed(); }

private:
    void showUsed();
};
