// Tells which key or button triggers an action, by the device of the player whose view it stands in.
//   Exit: { class: Action, action: ui_cancel }
#pragma once
#include "engine/ui/Label.h"
#include "systems/options/Options.h"

class Action : public Label, public GamepadListener {
    NODE(Action, Label)
public:
    std::string action;            // "ui_cancel"; of the Kolv also "kolv_fire" and "kolv_special"
    std::string mode = "adaptive"; // or "keyboard", "gamepad"
    bool forceMode = false;        // whatever its view says
    std::string kolvId;            // whose weapon is meant

    void updateGlyphs();

    void onBuilt() override;
    void onEnter() override { updateGlyphs(); }
    void onInputMethodChanged() override { updateGlyphs(); }

private:
    std::string concreteAction() const;
};
