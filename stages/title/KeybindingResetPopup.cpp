/*
 * Passes a press of ButtonOk on as `confirmed`, and gives that button the focus so that keys or a
 * pad can press it.
 */
#include "stages/title/KeybindingResetPopup.h"
#include "engine/ui/Button.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(KeybindingResetPopup, c) {}

void KeybindingResetPopup::onBuilt() {
    descendant<Button>("ButtonOk")->pressed.connect(this, [this] { confirmed(); });
}
void KeybindingResetPopup::onReady() {
    Style->init(this);
    InputSystem->grabFocus(descendant<Button>("ButtonOk"));
}
