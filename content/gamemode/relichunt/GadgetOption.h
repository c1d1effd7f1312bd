// One gadget of a lost run, to take along into the next.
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
