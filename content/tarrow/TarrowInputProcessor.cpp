/*
 * Turns one player's button and stick events, and the time a key is held, into directions, uses
 * and stage actions for one Tarrow. Events reach buttonEvent() or stickMove(), which update the
 * key flags and stick vectors, from which the Tarrow's move and aim directions are set. The use
 * key has two paths: useEvent() notes press and release, while frame() calls holdUse() during a
 * long press, and useHoldHandled tells one what the other did. On gaining or losing its device's
 * input, the processor reads the held state afresh or clears it.
 */
#include "content/tarrow/TarrowInputProcessor.h"
#include "content/shared/SpecialAction.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "game/stage/Stage.h"
#include "systems/Utils.h"
#include "systems/data/StoreTools.h"
#include "systems/input/InputSystem.h"
#include "systems/options/TarrowInputSettings.h"

REGISTER(TarrowInputProcessor, c) {}

TarrowInputProcessor::TarrowInputProcessor() {
    stopWithPredecessor = false;
    join("gamepadListeners");
}

TarrowInputProcessor* TarrowInputProcessor::makeFor(Tarrow* tarrow, bool runningInLoadout) {
    // A techId of "digger" looks for the class "DiggerInputProcessor". If there is none, or it
    // isn't derived from this class, this class itself is used; so the static_cast below holds.
    auto known = ClassInfo::find(upperCamel(tarrow->techId) + "InputProcessor");
    if (!known || !known->is(info())) known = &info();
    auto made = static_cast<TarrowInputProcessor*>(known->create());
    finishBuilding(made);
    made->tarrow = tarrow;
    made->playerId = tarrow->playerId;
    made->deviceId = tarrow->deviceId;
    made->runningInLoadout = runningInLoadout;
    return made;
}

// ---- start and end ----

void TarrowInputProcessor::handleStart() {
    if (tarrow) tarrow->onInputMethodChanged();
}
void TarrowInputProcessor::becameLeaf() {
    isLeaf = true;
    setShowMouse();
    readHeldInput();
}
void TarrowInputProcessor::notLeaf() {
    isLeaf = false;
    clearInput();
}

// The release of a held key may go to another processor and would then never clear the flag here.
// The Tarrow's own directions are reset, too, or it would go on moving by the last ones.
void TarrowInputProcessor::clearInput() {
    leftKeyDown = rightKeyDown = upKeyDown = downKeyDown = false;
    use.clear();
    useHoldHandled = false;
    leftStickMove = rightStickMove = {};
    if (tarrow) tarrow->moveDirectionInput = tarrow->aimDirectionInput = {};
}

void TarrowInputProcessor::onInputMethodChanged() {
    if (tarrow) tarrow->onInputMethodChanged();
    readHeldInput();
}

// Held keys send no new press event, so their state is asked for. With a gamepad,
// processStickMove() follows move(), since only it can aim by the second stick.
void TarrowInputProcessor::readHeldInput() {
    if (!tarrow) return;
    leftStickMove = heldStick(AXIS_LEFT_X, AXIS_LEFT_Y);
    rightStickMove = heldStick(AXIS_RIGHT_X, AXIS_RIGHT_Y);
    leftKeyDown = holdsButton("ui_left"), rightKeyDown = holdsButton("ui_right");
    upKeyDown = holdsButton("ui_up"), downKeyDown = holdsButton("ui_down");
    move();
    if (Options->useGamepad(deviceId)) processStickMove();
}

bool TarrowInputProcessor::isActionKeyPressed(std::string_view action) {
    return input().isHeld(action, KEYBOARD_AND_MOUSE_DEVICE_ID);
}

// ---- the pointer ----

bool TarrowInputProcessor::hasMouse() const { return tarrow && Tarrows->getLocalMouseUser() == tarrow; }

void TarrowInputProcessor::setShowMouse() {
    if (!tarrow || Options->useGamepad(deviceId)) return;
    bool someAim = std::ranges::any_of(Tarrows->local.getAll(), &Tarrow::hasMouseGameplay);
    GameWorld->setShowMouse(runningInLoadout ? Options->useMouseMenus
                                             : someAim && tarrow->inputSettings->useMouse);
}

void TarrowInputProcessor::showMouse(bool inLevel, std::string_view cursor) const {
    if (!hasMouse()) return;
    GameWorld->setShowMouse(runningInLoadout ? Options->useMouseMenus : inLevel);
    InputSystem->changeCursor(std::string(cursor));
}

// ---- each frame ----

bool TarrowInputProcessor::isActing() const { return tarrow && !GameWorld->paused && !desintegrating; }

void TarrowInputProcessor::frame(double dt) {
    if (GameWorld->paused || desintegrating) return;
    if (!tarrow) return desintegrate(); // the player has left
    usesAfter -= dt;
    holdUse(dt);
    holdKeys(dt);
}

// A player who flies home with the key held, as while towing, isn't asked to sit down: a seat takes only a
// press that began beside it.
void TarrowInputProcessor::holdUse(double dt) {
    if (!use.isDue(dt)) return;
    Usable* usable = tarrow->focussedUsable;
    // If nothing was in focus at the press, pressedAt is null, so a seat reached later counts as
    // passing and useHold() isn't called. Other usables work even if they came into focus during
    // the press.
    bool isPassing = usable && usable != pressedAt && as<Seat>(usable->parent());
    useHoldHandled = !isPassing && tarrow->useHold();
}

void TarrowInputProcessor::endPickup(RepeatingKey& key, bool counts) const {
    if (!key.isDown()) return;
    // release() runs before `counts` is looked at, so the press ends even in a pause. The end of a
    // long press is reported regardless of `counts`.
    if (!key.release())
        tarrow->pickupHoldStopped();
    else if (counts && !GameWorld->paused)
        tarrow->pickupHit();
}

// ---- events ----

bool TarrowInputProcessor::handle(const InputEvent& event) {
    if (isLeaf && !InputSystem->singleFocus) setShowMouse();
    return Super::handle(event);
}

// Several handlers see the same event in turn. The Tarrow is checked again near the end, as a
// handler may have removed it or ended this processor. The result is also true while the Tarrow is
// being steered: with right held, even the release of an unrelated key returns true.
bool TarrowInputProcessor::buttonEvent(const InputEvent& event) {
    if (!tarrow) return false;
    steer(event);
    bool handled = useEvent(event);
    stageEvent(event);
    tarrowButtonEvent(event, handled);
    // `useHoldHandled` is reset after `tarrowButtonEvent`, which still needs its old value.
    if (released(event, useAction(event))) useHoldHandled = false;
    offerSpecials(event);
    // Events of these keys go on to other input processors, which need them, too.
    if (input().belongs(event, "cheats") || input().belongs(event, "escape")) return false;
    if (desintegrating || !tarrow) return true;
    move();
    return handled || tarrow->moveDirectionInput != Vec2();
}
void TarrowInputProcessor::move() {
    tarrow->moveDirectionInput = readMoveDirection();
    if (Options->useGamepad(deviceId) && !aimsBySecondStick())
        tarrow->aimDirectionInput = tarrow->moveDirectionInput;
}

void TarrowInputProcessor::steer(const InputEvent& event) {
    for (auto [action, key] : {std::pair("ui_left", &leftKeyDown), std::pair("ui_right", &rightKeyDown),
                               std::pair("ui_up", &upKeyDown), std::pair("ui_down", &downKeyDown)})
        if (input().belongs(event, action)) *key = pressed(event, action);
}

bool TarrowInputProcessor::useEvent(const InputEvent& event) {
    if (justPressed(event, useAction(event)) && usesAfter <= 0) {
        use.press();
        pressedAt = tarrow->focussedUsable;
        useHoldHandled = false;
        return false;
    }
    if (!released(event, useAction(event))) return false;
    // Has to be worked out before release(), which ends the down state. In the loadout, a press of
    // a whole second that had no effect as a hold still counts as a hit.
    bool isHit =
        use.isDown() && runningInLoadout && !useHoldHandled; // the hall's panels also take a long press
    // `|=` evaluates its right side in any case, so the key is released even if `isHit` is already
    // true.
    isHit |= use.release();
    return isHit && !GameWorld->paused && tarrow->useHit();
}

void TarrowInputProcessor::stageEvent(const InputEvent& event) {
    RunStage* stage = Level->stage;
    if (!stage) return;
    if (justPressed(event, "cheats")) stage->toggleCheats();
    if (justPressed(event, "escape")) stage->openPauseMenu(tarrow);
    if (!justPressed(event, "pause") || stage->pauseMenuOpen) return;
    if (!GameWorld->paused)
        stage->pause(true);
    else if (stage->pausedByPlayer)
        stage->unpause(true);
}

void TarrowInputProcessor::offerSpecials(const InputEvent& event) {
    auto offer = [this](std::string_view group, bool (SpecialAction::*execute)(Tarrow*)) {
        tree().each<SpecialAction>(group, [&](SpecialAction& action) {
            // The weak reference is tested for each action: if one action removes the Tarrow, the
            // next returns false before teamId is read.
            return tarrow && action.teamId == tarrow->teamId && (action.*execute)(tarrow);
        });
    };
    if (justPressed(event, "tarrow_gadget1")) offer("special1", &SpecialAction::executeSpecial1);
    if (justPressed(event, "tarrow_gadget2")) offer("special2", &SpecialAction::executeSpecial2);
}

// ---- directions ----

void TarrowInputProcessor::aimBy(const InputEvent& event) const {
    tarrow->aimsAtPointer = event.kind == InputEvent::Kind::MouseButton;
}

// Held keys win over the stick, even if they cancel out: left and right together give (0, 0).
// Right and down give (1, 1), shortened to about (0.71, 0.71), so diagonal flight isn't faster. A
// movementSnap of 45 passes 22.5 degrees, in radians, to the snapping; multiplying by the length
// keeps how far the stick is pushed.
Vec2 TarrowInputProcessor::calculateMoveDirection() const {
    if (!leftKeyDown && !rightKeyDown && !upKeyDown && !downKeyDown) {
        Vec2 stick = leftStickMove.limitLength();
        double snap = tarrow ? tarrow->inputSettings->movementSnap * DEGREE : 0;
        return snap > 0 ? StoreTools::snapVectorToDirections(stick, snap / 2) * stick.length() : stick;
    }
    return Vec2(rightKeyDown - leftKeyDown, downKeyDown - upKeyDown).limitLength();
}

bool TarrowInputProcessor::aimsBySecondStick() const {
    return tarrow->inputSettings->useTwinstick && hasMovedSecondStick;
}

bool TarrowInputProcessor::stickMove(const InputEvent& event) {
    // An event tells of one axis, so the other part of the vector keeps its last value.
    float* part = event.axis == AXIS_LEFT_X    ? &leftStickMove.x
                  : event.axis == AXIS_LEFT_Y  ? &leftStickMove.y
                  : event.axis == AXIS_RIGHT_X ? &rightStickMove.x
                  : event.axis == AXIS_RIGHT_Y ? &rightStickMove.y
                                               : nullptr;
    if (!part || !tarrow) return false;
    *part = float(Utils::convertGamepadAxisInput(event.value));
    processStickMove();
    return true;
}

void TarrowInputProcessor::processStickMove() {
    bool byKeys = leftKeyDown || rightKeyDown || upKeyDown || downKeyDown;
    if (!byKeys) tarrow->moveDirectionInput = calculateMoveDirection();
    // Stays true once set. From then on, with useTwinstick, a second stick at rest gives the aim
    // (0, 0), not the direction of the left stick.
    hasMovedSecondStick |= rightStickMove != Vec2();
    if (aimsBySecondStick())
        tarrow->aimDirectionInput = rightStickMove;
    else if (!byKeys)
        tarrow->aimDirectionInput = leftStickMove;
}
