#include "stages/level/GadgetChoiceInputProcessor.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "stages/level/GadgetChoicePopup.h"

REGISTER(GadgetChoiceInputProcessor, c) {}

// Pauses the game or continues it. Does nothing in games of several players.
static void halt(bool on) {
    if (!Level->stage || !GameWorld->canPauseGame()) return;
    on ? Level->stage->pause() : Level->stage->unpause();
}

void GadgetChoiceInputProcessor::handleStart() { halt(true); }
void GadgetChoiceInputProcessor::handleStop() {
    if (popup) popup->moveOut();
    halt(false);
}

// Shows the popup again; `notLeaf` hides it while another one is open over it.
void GadgetChoiceInputProcessor::becameLeaf() {
    Super::becameLeaf();
    if (!popup) return;
    popup->moveIn();
    popup->focus();
}
void GadgetChoiceInputProcessor::notLeaf() {
    if (popup) popup->moveOut(false);
}

// Ignores clicks, as the clicked panel handles them.
bool GadgetChoiceInputProcessor::buttonEvent(const InputEvent& event) {
    if (justPressed(event, "cheats")) return false;
    if (popup && justPressed(event, "ui_select") && !event.isMouse()) popup->choose();
    return true;
}
