/*
 * Turns presses, holds and releases of two keys into calls on the Tarrow. Button events start and
 * end the repeating keys, and holdKeys acts whenever a repeat is due. A release then either ends a
 * hold or counts as a tap.
 */
#include "content/tarrow/tarrow1/Tarrow1InputProcessor.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"

REGISTER(Tarrow1InputProcessor, c) {}

void Tarrow1InputProcessor::becameLeaf() {
    Super::becameLeaf();
    showMouse(false, "default");
}

void Tarrow1InputProcessor::clearInput() {
    // Ends a running hold before the key's state is cleared, as hasActed() is needed to know of
    // it.
    if (tarrow && pickup.hasActed()) tarrow->pickupHoldStopped();
    pickup.clear();
    drop.clear();
    mode = Mode::Open;
    Super::clearInput();
}

void Tarrow1InputProcessor::holdKeys(double dt) {
    if (!useHoldHandled && pickup.isDue(dt)) holdPickup();
    if (drop.isDue(dt)) tarrow->dropHold();
}

void Tarrow1InputProcessor::holdPickup() {
    if (!isCombined)
        mode = Mode::PickUp;
    else if (mode == Mode::Open)
        mode = tarrow->focussedCarryable            ? Mode::PickUp
               : !tarrow->carriedCarryables.empty() ? Mode::Drop
                                                    : Mode::Open;
    if (mode == Mode::PickUp) tarrow->pickupHold();
    if (mode == Mode::Drop) tarrow->dropHold();
}

void Tarrow1InputProcessor::releasePickup(bool handled) {
    if (!pickup.isDown()) return;
    mode = Mode::Open;
    // Comes before the checks below, so that a hold also ends while the game is paused.
    if (!pickup.release()) return tarrow->pickupHoldStopped();
    if (handled || GameWorld->paused || useHoldHandled) return;
    if (isCombined && !tarrow->focussedCarryable)
        tarrow->dropHit();
    else
        tarrow->pickupHit();
}

void Tarrow1InputProcessor::tarrowButtonEvent(const InputEvent& event, bool handled) {
    bool drops = input().belongs(event, "tarrow1_drop");
    if (tarrow->disabled && justPressed(event, "tarrow1_drop")) return tarrow->useTryCancelDisable();
    if (justPressed(event, "tarrow1_pickup")) {
        pickup.press();
        isCombined = drops;
    } else if (justPressed(event, "tarrow1_drop"))
        drop.press();
    if (released(event, "tarrow1_pickup")) releasePickup(handled);
    if (released(event, "tarrow1_drop") && drop.release() && !handled && !GameWorld->paused)
        tarrow->dropHit();
}
