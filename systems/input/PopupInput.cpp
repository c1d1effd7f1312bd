#include "systems/input/PopupInput.h"
#include "engine/ui/Button.h"
#include "systems/input/InputSystem.h"

REGISTER(PopupInput, c) {}

void PopupInput::handleStart() {
    auto button = popup ? popup->descendant<Button>("CancelButton") : nullptr;
    if (button) button->pressed.connect(this, &PopupInput::cancel);
}

void PopupInput::becameLeaf() {
    if (focusControlOnLeaf) InputSystem->grabFocus(focusControlOnLeaf);
    Super::becameLeaf();
}

bool PopupInput::buttonEvent(const InputEvent& event) {
    if (canClose && (justPressed(event, "ui_cancel") || justPressed(event, "escape"))) {
        close();
        return true;
    }
    if (justPressed(event, "ui_select")) {
        confirmed();
        return true;
    }
    return blockAllKeys && !justPressed(event, "cheats");
}
