// A row in the list of mods: name, authors, faults, and a switch.
#pragma once
#include "engine/ui/PanelBox.h"

struct Mod;

class ModEntry : public PanelBox {
    NODE(ModEntry, PanelBox)
public:
    void setup(const Mod& mod, bool isActive);
    void connectToggle(std::function<void(bool)> toggled);
};
