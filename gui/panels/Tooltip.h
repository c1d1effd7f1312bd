// Shows a short text below a control while the pointer is on it.
//   Tooltip::give(icon, "drill1");
#pragma once
#include "engine/ui/PanelBox.h"

class Tooltip : public PanelBox {
    NODE(Tooltip, PanelBox)
public:
    static void give(Control* control, const std::string& text);

private:
    static void show(Control* control, const std::string& text);
};
