#include "gui/savefallback/SaveFallbackPopup.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(SaveFallbackPopup, c) {}

void SaveFallbackPopup::onBuilt() {
    descendant<Button>("Button")->pressed.connect(this, [this] {
        GameWorld->unpause();
        GameWorld->notifyDamagedMetaFile = false;
        free();
    });
}
void SaveFallbackPopup::onReady() {
    GameWorld->pause();
    GameWorld->setShowMouse(true);
    InputSystem->grabFocus(descendant<Button>("Button"));
    Style->init(this);
}
