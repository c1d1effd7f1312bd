#include "stages/level/GadgetChoiceInputProcessor.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "stages/level/GadgetChoicePopup.h"

REGISTER(GadgetChoiceInputProcessor, c) {}

// Only who plays alone may halt the game, and then nobody else has anything open.
static void halt(bool on) {
    if (!Level->stage || !GameWorld->can_pause_game()) return;
    on ? Level->stage->pause() : Level->stage->unpause();
}

void GadgetChoiceInputProcessor::handleStart() { halt(true); }
void GadgetChoiceInputProcessor::handleStop() {
    if (popup) popup->moveOut();
    halt(false);
}

// Whatever comes before it has the view for itself.
void GadgetChoiceInputProcessor::becameLeaf() {
    Super::becameLeaf();
    if (!popup) return;
    popup->moveIn();
    popup->focus();
}
void GadgetChoiceInputProcessor::notLeaf() {
    if (popup) popup->moveOut(false);
}

// A click counts on a panel alone, which hears it itself.
bool GadgetChoiceInputProcessor::buttonEvent(const InputEvent& event) {
    if (justPressed(event, "cheats")) return false;
    if (popup && justPressed(event, "ui_select") && !event.isMouse()) popup->choose();
    return true;
}
