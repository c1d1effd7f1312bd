/*
 * Turns the select key into a choice among a popup's options, and gives the focus back after
 * another popup has covered this one. A focused option goes through the check and the sounds of
 * trySelectOption; without one, a focused button is pressed instead.
 */
#include "systems/input/SelectionPopupInputProcessor.h"
#include "engine/ui/Button.h"
#include "engine/ui/Surface.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"

REGISTER(SelectionPopupInputProcessor, c) {}

void SelectionPopupInputProcessor::becameLeaf() {
    // Empties the field while reading it, so that each saved focus is given back once.
    if (Control* last = std::exchange(lastOptionFocussed, nullptr)) InputSystem->grabFocus(last);
    InputProcessor::becameLeaf();
}
void SelectionPopupInputProcessor::notLeaf() {
    if (popup) lastOptionFocussed = Surface::of(popup).focused();
}

// Chooses the focused option by a key. Clicks are left to the clicked control.
bool SelectionPopupInputProcessor::buttonEvent(const InputEvent& event) {
    if (!popup || event.isMouse() || !justPressed(event, "ui_select")) return Super::buttonEvent(event);
    auto options = as<OptionPopup>(popup);
    if (auto option = options ? options->getFocussedOption() : nullptr)
        trySelectOption(option);
    else if (auto button = as<Button>(Surface::of(popup).focused()))
        button->press();
    // The key counts as handled even if nothing had the focus or the option was refused.
    return true;
}

void SelectionPopupInputProcessor::trySelectOption(SelectableOption* option) {
    if (!option->canBeSelected()) return Audio->sound("gui_err");
    Audio->sound("gui_select");
    optionSelected(option);
    if (endAfterSelection) desintegrate();
}
