// A pad of digits below a field, for players without a keyboard; keys and clipboard work as well. It opens
// when the field gets the focus, and stands in the scene of the field's owner:
//   Pad: { scene: gui/panels/numpad_panel/numpad_panel, target_text_input: ../Code,
//          focus_on_close: ../Back, focus_on_accept: ../Join }
#pragma once
#include "engine/ui/Popup.h"

class Button;
class TextField;

class NumpadPanel : public Popup {
    NODE(NumpadPanel, Popup)
public:
    TextField* target_text_input = nullptr;
    Control *focus_on_close = nullptr, *focus_on_accept = nullptr;
    Signal<> accepted; // a frame after a text that is not empty was

    void onBuilt() override;
    void onReady() override;

private:
    void pop();
    void place();
    void hidden();
    void keyed(InputEvent& event);
    void use(Button* button, bool again = false); // again: a held key speaks
    void paste();
    Button* buttonFor(const InputEvent& event) const;

    std::vector<Button*> buttons;
};
