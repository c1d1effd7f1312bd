/*
 * Leads from an error to the title, with the focus on the button so that it can be pressed without
 * a mouse.
 */
#include "stages/error/ErrorStage.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(ErrorStage, c) {}

void ErrorStage::onBuilt() {
    descendant<Button>("Button")->pressed.connect(this, [this] { goOn(); });
}
void ErrorStage::beforeStart() {
    Style->init(this);
    GameWorld->setShowMouse(true);
    InputSystem->grabFocus(descendant<Button>("Button"));
}
void ErrorStage::goOn() {
    // While online this only closes the session; the title is started here just in offline mode.
    if (!Network->isOfflineMode()) return Network->closeSession();
    StageManager->startStage("stages/title/title");
}
