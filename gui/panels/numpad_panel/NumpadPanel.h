// Buttons for digits below a text field, for players without a keyboard. It opens when the field gets the
// focus. Add it to the scene with the field:
//   Pad: { scene: gui/panels/numpad_panel/numpad_panel, target_text_input: ../Code,
//          focus_on_close: ../Back, focus_on_accept: ../Join }
// All other fields have letters, too: see `openFor`.
#pragma once
#include "engine/ui/Popup.h"

class Button;
class TextField;

class NumpadPanel : public Popup {
    NODE(NumpadPanel, Popup)
public:
    TextField* targetTextInput = nullptr;
    Control *focusOnClose = nullptr, *focusOnAccept = nullptr;
    Signal<> accepted;   // sent when the player has confirmed a text, after the panel has closed
    std::string letters; // keys before those of the scene
    static void
    openFor(TextField& field); // opens a panel with letters; "OK" does what Enter does in the field

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void addLetters();
    void pop();
    void place();
    void hidden();
    void keyed(InputEvent& event);
    void use(Button* button, bool again = false); // again: repeated by a held key
    Button* buttonFor(const InputEvent& event) const;

    std::vector<Button*> buttons;
};
