// One mod in the list: what it is, who made it, what is wrong with it, and its switch.
#pragma once
#include "engine/ui/PanelBox.h"

struct Mod;

class ModEntry : public PanelBox {
    NODE(ModEntry, PanelBox)
public:
    void setup(const Mod& mod, bool isActive);
    void connect_toggle(std::function<void(bool)> toggled);
};
