// For panels with many controls: gives them the small font, unless they have a font of their own, and makes
// their buttons unfocusable.
#pragma once
#include "engine/ui/Label.h"

inline void makeSmall(Node& node) {
    if (auto control = as<Control>(&node)) {
        if (!control->hasOwnLook("font"))
            control->setLook("font", Value("gui/fontsettings/SmallFontSettings"));
        if (as<Label>(control)) control->focusable = false;
    }
    for (auto& child : node.children()) makeSmall(*child);
}
