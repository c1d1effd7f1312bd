/*
 * Holds the world paused while the popup is open. The button doesn't close the popup itself: it
 * closes the PopupInput, whose signal stopping then runs close. So the world is unpaused and the
 * damage flag reset before closed is sent and the popup freed.
 */
#include "gui/savefallback/SaveFallbackPopup.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/style/Style.h"

REGISTER(SaveFallbackPopup, c) {}

void SaveFallbackPopup::onReady() {
    GameWorld->pause();
    GameWorld->setShowMouse(true);
    auto button = descendant<Button>("Button");
    InputSystem->grabFocus(button);
    Style->init(this);

    auto keys = make<PopupInput>();
    keys->popup = this;
    keys->globalInput = keys->blockAllKeys = true;
    keys->stopping.connect(this, &SaveFallbackPopup::close);
    button->pressed.connect(keys, &PopupInput::close);
    keys->integrate(this);
}
void SaveFallbackPopup::close() {
    GameWorld->unpause();
    GameWorld->notifyDamagedMetaFile = false;
    closed();
    free();
}
