// What developers switch while a level runs: sound, window, and all that lies over the world. Lamps go by a
// key in every build.
#pragma once
#include "engine/ui/LineBox.h"

class DeveloperBox : public RowBox {
    NODE(DeveloperBox, RowBox)
public:
    void onBuilt() override;
    void frame(double dt) override;

private:
    void mute();
    void switchMode();
    void showInterface(bool shown);
    bool isInterfaceShown = true;
};
