/*
 * Ties the upgrade tree to one player's device: starting slides the popup in and pauses the stage,
 * stopping undoes both. While it is the leaf it owns the focus, and notLeaf and becameLeaf carry
 * the focussed panel across an interruption in lastPanel.
 */
#include "stages/level/UpgradesInputProcessor.h"
#include "content/techtree/TechPanel.h"
#include "content/techtree/TechTreePopup.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "systems/audio/Audio.h"
#include "systems/options/Options.h"

REGISTER(UpgradesInputProcessor, c) {}

void UpgradesInputProcessor::handleStart() {
    if (popup) popup->moveIn();
    if (Level->stage) Level->stage->pause();
    Audio->sound("open_upgrades");
}
void UpgradesInputProcessor::handleStop() {
    if (popup) popup->moveOut();
    // Only a player without a pad had the pointer shown, in becameLeaf.
    if (!Options->useGamepad(deviceId)) GameWorld->setShowMouse(false);
    if (Level->stage) Level->stage->unpause();
    Audio->sound("close_upgrades");
}

void UpgradesInputProcessor::becameLeaf() { // also called when the player changes from a pad to the keyboard
    if (!Options->useGamepad(deviceId)) GameWorld->setShowMouse(true);
    if (!popup) return;
    if (lastPanel) popup->setFocussedTechPanel(lastPanel);
    // Used once, so that a later call without an interruption doesn't pull the focus back to an
    // old panel.
    lastPanel = nullptr;
    popup->focus();
}
void UpgradesInputProcessor::notLeaf() {
    if (popup) lastPanel = popup->getFocussedTechPanel();
}

bool UpgradesInputProcessor::buttonEvent(const InputEvent& event) {
    // False leaves these two to other handlers. Every other button event is reported as handled,
    // even if nothing here uses it.
    if (justPressed(event, "cheats") || justPressed(event, "escape")) return false;
    if (justPressed(event, "ui_cancel")) {
        Audio->sound("gui_cancel");
        desintegrate();
    } else if (justPressed(event, "ui_select") && !event.isMouse())
        buyUpgrade();
    return true;
}
