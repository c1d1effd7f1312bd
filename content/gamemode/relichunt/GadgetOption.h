// A button for one gadget of a lost run, which the player can keep for the next run.
#pragma once
#include "engine/ui/Button.h"

class GadgetOption : public Button {
    NODE(GadgetOption, Button)
public:
    std::string id;
    void init(const std::string& gadgetId);
    void select();
    void deselect();

private:
    void setPlate(const std::string& plate);
    Weak<Tween> pulse;
};
