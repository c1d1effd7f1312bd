// Keys for developers in a level: sound, window, and everything shown over the world. The key for lamps works
// in every build.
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
