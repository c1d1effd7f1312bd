/*
 * Turns the stick and the keys into orders to a Tarrow4Controls, which carries them out. In each
 * frame, steering against rock for a short time starts the digging, and steering away ends it. The
 * drop key either drops things or starts a hole punch, which stops when the key is released. While
 * a hole is being punched, held keys and new presses are ignored, but releases still count, so
 * that the punch can end.
 */
#include "content/tarrow/tarrow4/Tarrow4InputProcessor.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow4/Tarrow4Controls.h"
#include "game/GameWorld.h"
#include "systems/data/StoreTools.h"
#include "systems/input/InputSystem.h"

REGISTER(Tarrow4InputProcessor, c) {}

namespace {
constexpr double NO_INPUT = 0.1;
// Least dot products of two directions: 1 if they are the same, 0 at a right angle.
constexpr double KEEPS_DIGGING_DOT = 0.2, SAME_DIRECTION_DOT = 0.8;
} // namespace

Vec2 Tarrow4Controls::normalizeToCardinal(Vec2 input) {
    // One axis must exceed the other by this factor, so a diagonal stick gives no direction. An
    // input of (1, 0.6) gives right, as 1 > 0.84; (1, 0.8) gives zero, as neither 1 > 1.12 nor 0.8
    // > 1.4 holds.
    constexpr double CLEAR_DIFFERENCE = 1.4;
    Vec2 size = input.abs();
    if (input.length() < NO_INPUT) return {};
    if (size.x > CLEAR_DIFFERENCE * size.y) return Vec2(sign(input.x), 0);
    if (size.y > CLEAR_DIFFERENCE * size.x) return Vec2(0, sign(input.y));
    return {};
}

// ---- start and end ----

void Tarrow4InputProcessor::becameLeaf() {
    Super::becameLeaf();
    if (hasMouse()) InputSystem->changeCursor("crosshairs");
}
void Tarrow4InputProcessor::notLeaf() {
    Super::notLeaf();
    // Ends a punch whose key is still held at this moment.
    stopHolePunch();
    if (hasMouse()) GameWorld->setShowMouse(false);
}
void Tarrow4InputProcessor::setShowMouse() {
    if (Options->useGamepad(deviceId)) return;
    GameWorld->setShowMouse(runningInLoadout ? Options->useMouseMenus : Options->useMouseTarrowGameplay);
}
void Tarrow4InputProcessor::onInputMethodChanged() {
    Super::onInputMethodChanged();
    if (isLeaf) setShowMouse();
}

void Tarrow4InputProcessor::clearInput() {
    // A pickup that has already acted while held must be ended on the Tarrow before the state of
    // the key is cleared.
    if (tarrow && pickup.hasActed()) tarrow->pickupHoldStopped();
    pickup.clear();
    drop.clear();
    Super::clearInput();
}

// The direction of the stick, or of all keys that are held now.
Vec2 Tarrow4InputProcessor::readMoveDirection() const {
    if (Options->useGamepad(deviceId)) return calculateMoveDirection();
    auto held = [](std::string_view less, std::string_view more) {
        return isActionKeyPressed(more) - isActionKeyPressed(less);
    };
    return Vec2(held("ui_left", "ui_right"), held("ui_up", "ui_down")).limitLength();
}

// ---- each frame ----

void Tarrow4InputProcessor::holdKeys(double dt) {
    auto digger = controls<Tarrow4Controls>();
    if (!digger || digger->isSpawningHole) return;
    if (!useHoldHandled && !isPickupBlocked && pickup.isDue(dt)) tarrow->pickupHold();
    if (!tarrow->carriedCarryables.empty() && drop.isDue(dt)) {
        tarrow->dropHold();
        // A pickup key that is still held would take the dropped thing up again, so pickup stays
        // blocked until that key is pressed anew.
        isPickupBlocked = true;
    }
    digger->isMiningMode ? keepMining(*digger) : tryMining(*digger, dt);
}

void Tarrow4InputProcessor::keepMining(Tarrow4Controls& digger) const {
    Vec2 way = tarrow->moveDirectionInput;
    // Only a clear turn stops the digging: while it goes to the right, a stick at (0.7, 0.7) has a
    // dot of 0.7 and keeps on, but straight up gives 0 and stops.
    if (way.length() < NO_INPUT || way.dot(digger.currentMiningDirection) < KEEPS_DIGGING_DOT)
        digger.networkStopMining();
}

void Tarrow4InputProcessor::tryMining(Tarrow4Controls& digger, double dt) const {
    Vec2 way = Tarrow4Controls::normalizeToCardinal(tarrow->moveDirectionInput);
    Node* tile = way == Vec2() ? nullptr : digger.getTileInDirectionForStart(way);
    if (!tile || !StoreTools::isDestructable(tile)) {
        digger.miningMoveTimer = 0;
        digger.lastMiningMoveDirection = {};
        return;
    }
    // Both directions are cardinal or zero, so the dot is 1, 0 or -1. After a reset or a turn it
    // is not 1, and the time starts again at dt.
    bool goesOn = way.dot(digger.lastMiningMoveDirection) > SAME_DIRECTION_DOT;
    digger.miningMoveTimer = goesOn ? digger.miningMoveTimer + dt : dt;
    digger.lastMiningMoveDirection = way;
    if (digger.miningMoveTimer < Tarrow4Controls::MINING_TRIGGER_TIME) return;
    digger.miningMoveTimer = 0;
    digger.networkStartMining(way);
}

// ---- events ----

void Tarrow4InputProcessor::tarrowButtonEvent(const InputEvent& event, bool handled) {
    auto digger = controls<Tarrow4Controls>();
    if (!digger) return;
    if (!digger->isSpawningHole) {
        if (justPressed(event, "ui_select")) {
            pickup.press();
            isPickupBlocked = false;
        }
        if (justPressed(event, "tarrow4_drop")) pressDrop(*digger);
    }
    if (released(event, "ui_select") || released(event, "tarrow4_portal"))
        endPickup(pickup, !handled && !isPickupBlocked);
    if (released(event, "tarrow4_drop")) releaseDrop(handled);
}

void Tarrow4InputProcessor::pressDrop(Tarrow4Controls& digger) {
    // Inside a Kolv the key counts as a drop even with empty hands, so no hole is started there.
    if (!tarrow->carriedCarryables.empty() || tarrow->isInsideKolv) return drop.press();
    isPunching = true;
    digger.networkStartHolePunch();
}

void Tarrow4InputProcessor::releaseDrop(bool handled) {
    stopHolePunch();
    if (!drop.release() || handled || GameWorld->paused || tarrow->carriedCarryables.empty()) return;
    tarrow->dropHit();
    isPickupBlocked = true;
}

void Tarrow4InputProcessor::stopHolePunch() {
    auto digger = controls<Tarrow4Controls>();
    // The flag is cleared in any case, so a second call does nothing: notLeaf() and the release of
    // the key may both come here.
    if (std::exchange(isPunching, false) && digger) digger->networkStopHolePunch();
}
