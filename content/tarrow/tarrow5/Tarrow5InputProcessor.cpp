/*
 * Turns two keys into calls on the Tarrow: a press starts a `RepeatingKey`, `holdKeys` acts
 * whenever a held key is due, and letting go can end in a single hit.
 */
#include "content/tarrow/tarrow5/Tarrow5InputProcessor.h"
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"

REGISTER(Tarrow5InputProcessor, c) {}

void Tarrow5InputProcessor::clearInput() {
    pickup.clear();
    drop.clear();
    Super::clearInput();
}

void Tarrow5InputProcessor::holdKeys(double dt) {
    if (pickup.isDue(dt)) tarrow->pickupHold();
    if (drop.isDue(dt)) tarrow->dropHold();
}

void Tarrow5InputProcessor::tarrowButtonEvent(const InputEvent& event, bool handled) {
    if (justPressed(event, "tarrow1_pickup")) pickup.press();
    if (justPressed(event, "tarrow1_drop")) drop.press();
    if (released(event, "tarrow1_pickup")) endPickup(pickup, !handled);
    // `release` comes before the other tests, so the key is let go even if the event was handled
    // or the game is paused. Only the drop is then left out.
    if (released(event, "tarrow1_drop") && drop.release() && !handled && !GameWorld->paused)
        tarrow->dropHit();
}
