/*
 * Turns a player's button events and held keys into actions of the jumper. Events mark keys as
 * pressed or released and start what happens at once, such as a jump or the hook; `holdKeys` later
 * fires what depends on time: long presses, and the carrier that waits for a possible second tap.
 * `throwing`, `isDoubleTap` and `deployIn` carry the throw key's state between the two.
 * `clearInput` drops what is still pending.
 */
#include "content/tarrow/tarrow3/Tarrow3InputProcessor.h"
#include "content/shared/Carryable.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow3/Tarrow3Controls.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"

REGISTER(Tarrow3InputProcessor, c) {}

// ---- start and end ----

void Tarrow3InputProcessor::becameLeaf() {
    Super::becameLeaf();
    showMouse(true, "crosshairs");
    if (auto jumper = controls<Tarrow3Controls>()) jumper->enableHookDetach();
}
void Tarrow3InputProcessor::notLeaf() {
    if (auto jumper = controls<Tarrow3Controls>())
        jumper->disableHookDetach(); // first, as `clearInput` releases the hook
    Super::notLeaf();
}
void Tarrow3InputProcessor::setShowMouse() {
    if (!Options->useGamepad(deviceId)) GameWorld->setShowMouse(!runningInLoadout || Options->useMouseMenus);
}

void Tarrow3InputProcessor::clearInput() {
    if (auto jumper = controls<Tarrow3Controls>()) {
        jumper->justPressedUp = jumper->pressingUp = false;
        stopThrowing(*jumper);
        jumper->releaseHookInput();
    }
    // A pick-up hold that has acted is told to stop, which must be asked before `clear` resets the
    // key.
    if (tarrow && pickup.hasActed()) tarrow->pickupHoldStopped();
    pickup.clear();
    deployIn = -1;
    Super::clearInput();
}

// ---- each frame ----

void Tarrow3InputProcessor::holdUse(double dt) {
    Usable* usable = tarrow->focussedUsable;
    if (!usable || !usable->isHeldAtOnce()) return Super::holdUse(dt);
    // Once a hold has been handled, nothing more happens here while `useHoldHandled` is set. The
    // flag also keeps `holdKeys` from picking things up.
    if (!use.isDown() || useHoldHandled) return;
    useHoldHandled = tarrow->useHold();
    if (useHoldHandled) use.countAsHeld();
}

void Tarrow3InputProcessor::holdKeys(double dt) {
    auto jumper = controls<Tarrow3Controls>();
    if (!jumper || jumper->drillClimbActive) return;
    if (throwing.isDue(dt)) isDoubleTap ? jumper->throwShuriken() : jumper->startAutoShoot();
    // The step that takes `deployIn` below 0 sends the carrier and ends the wait as well: with
    // steps of 0.016 s, 0.1 falls to 0.004 after six and to -0.012 on the seventh. A true result
    // blocks the pick-up key until its next press.
    if (deployIn >= 0 && (deployIn -= dt) < 0) isPickupBlocked |= jumper->deploySingleCarrier();
    if (!useHoldHandled && !isPickupBlocked && pickup.isDue(dt)) tarrow->pickupHold();
}

// ---- events ----

// Name of the action that uses things. In a run the pick-up key does so too, unless ore lies beside a seat in the
// mine: then it picks that up. Before a run only "ui_select" uses things.
std::string_view Tarrow3InputProcessor::useAction(const InputEvent& event) const {
    Usable* usable = tarrow->focussedUsable;
    bool isOreFirst =
        tarrow->focussedCarryable && !tarrow->isInsideKolv && usable && as<Seat>(usable->parent());
    bool picksUp = !runningInLoadout && input().belongs(event, "tarrow3_pickup");
    return picksUp && !isOreFirst ? "tarrow3_pickup" : "ui_select";
}
bool Tarrow3InputProcessor::buttonEvent(const InputEvent& event) {
    // In a run, an event that belongs to both using and jumping skips the base class and goes
    // straight to the jumper's keys.
    if (!tarrow || runningInLoadout || !input().belongs(event, "ui_select") ||
        !input().belongs(event, "tarrow3_jump"))
        return Super::buttonEvent(event);
    tarrowButtonEvent(event, false);
    return false;
}

void Tarrow3InputProcessor::tarrowButtonEvent(const InputEvent& event, bool handled) {
    auto jumper = controls<Tarrow3Controls>();
    if (!jumper) return;
    if (jumper->drillClimbActive) return climb(*jumper, event);

    // Decided once, before the keys act. A focussed thing comes before the rope and a tap of the
    // throw key if they share a button with "ui_select".
    bool usesFirst = input().belongs(event, "ui_select") && jumper->hasMeaningfulFocus();
    jump(*jumper, event);
    if (justPressed(event, "tarrow3_rope") || justPressed(event, "tarrow3_throw")) aimBy(event);
    if (justPressed(event, "tarrow3_rope") && !usesFirst) {
        use.clear(); // with the mouse, the same button would sit down once the rope has pulled the jumper home
        jumper->throwHook();
    }
    if (released(event, "tarrow3_rope")) jumper->releaseHookInput();
    if (justPressed(event, "tarrow3_throw")) pressThrow(*jumper, usesFirst);
    if (released(event, "tarrow3_throw")) releaseThrow(*jumper, usesFirst);
    pickupEvent(event, handled);
}

// New presses of rope, throw and pick-up are ignored here, but the releases of throw and pick-up
// count; otherwise a key pressed before the climb would still be taken as down after it.
void Tarrow3InputProcessor::climb(Tarrow3Controls& jumper, const InputEvent& event) {
    jump(jumper, event);
    if (released(event, "tarrow3_throw")) stopThrowing(jumper);
    if (released(event, "tarrow3_pickup")) pickup.clear();
}

void Tarrow3InputProcessor::jump(Tarrow3Controls& jumper, const InputEvent& event) const {
    if (justPressed(event, "tarrow3_jump")) {
        // A press while the key is already down is no new jump. The `|=` keeps an earlier press
        // that has not been used yet.
        jumper.justPressedUp |= !jumper.pressingUp;
        jumper.pressingUp = true;
    }
    if (released(event, "tarrow3_jump")) jumper.pressingUp = false;
}

void Tarrow3InputProcessor::pressThrow(Tarrow3Controls& jumper, bool usesFirst) {
    if (throwing.isDown()) return;
    if (!usesFirst) use.clear();
    // A carrier that still waits means that a tap has just ended, so this is the second one.
    // Resetting `deployIn` then cancels the carrier, and the star takes its place.
    isDoubleTap = deployIn >= 0;
    deployIn = -1;
    throwing.press();
    jumper.onThrowPressed();
    jumper.pressingThrow = true;
}

void Tarrow3InputProcessor::releaseThrow(Tarrow3Controls& jumper, bool usesFirst) {
    if (!usesFirst) use.clear();
    jumper.pressingThrow = false;
    if (!throwing.isDown()) return;
    // False means that the hold has already fired: the blades stop, while a star thrown by
    // `holdKeys` needs nothing more. True means a tap. The first starts the wait of 0.1 s; if the
    // key goes down again after 0.06 s, its release throws the star.
    if (!throwing.release()) {
        if (!isDoubleTap) jumper.autoShoot = false;
    } else if (!usesFirst && !GameWorld->paused) {
        if (isDoubleTap)
            jumper.throwShuriken();
        else
            deployIn = DOUBLE_TAP_SECONDS;
    }
}

void Tarrow3InputProcessor::stopThrowing(Tarrow3Controls& jumper) {
    jumper.pressingThrow = jumper.autoShoot = false;
    throwing.clear();
}

void Tarrow3InputProcessor::pickupEvent(const InputEvent& event, bool handled) {
    // A button shared with jump, rope or throw does not pick up as well.
    for (auto other : {"tarrow3_jump", "tarrow3_rope", "tarrow3_throw"})
        if (input().belongs(event, other)) return;
    if (justPressed(event, "tarrow3_pickup")) {
        pickup.press();
        isPickupBlocked = false;
    }
    if (released(event, "tarrow3_pickup")) endPickup(pickup, !handled && !isPickupBlocked);
}
