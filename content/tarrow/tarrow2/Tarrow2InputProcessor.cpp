/*
 * Turns the presses of two keys into calls of Tarrow2Controls. tarrowButtonEvent begins and ends
 * the presses, while holdKeys lets their time pass and reports a press that has become long. A key
 * that comes up before that counts as a hit, unless the event was already handled.
 */
#include "content/tarrow/tarrow2/Tarrow2InputProcessor.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow2/Tarrow2Controls.h"
#include "systems/options/TarrowInputSettings.h"

REGISTER(Tarrow2InputProcessor, c) {}

void Tarrow2InputProcessor::becameLeaf() {
    Super::becameLeaf();
    showMouse(tarrow && tarrow->inputSettings->useMouse, "crosshairs");
}

// A hold that has acted is ended at the shooter before the keys forget it, as otherwise the pull
// would go on with no key down. A press that hasn't acted yet vanishes without a hit.
void Tarrow2InputProcessor::clearInput() {
    if (auto shooter = controls<Tarrow2Controls>()) {
        if (collect.isDown() && collect.hasActed()) shooter->collectRelease();
        if (ball.isDown() && ball.hasActed()) shooter->ballRelease();
    }
    collect.clear();
    ball.clear();
    Super::clearInput();
}

void Tarrow2InputProcessor::holdKeys(double dt) {
    auto shooter = controls<Tarrow2Controls>();
    if (!shooter) return;
    if (ball.isDue(dt)) shooter->ballHold();
    if (useHoldHandled) return;
    if (collect.isDown() && !collect.hasActed() && shooter->wasHolding()) collect.hurry();
    if (collect.isDue(dt)) shooter->collectHold();
}

void Tarrow2InputProcessor::tarrowButtonEvent(const InputEvent& event, bool handled) {
    auto shooter = controls<Tarrow2Controls>();
    if (!shooter || !isActing()) return;
    bool shoots = justPressed(event, "tarrow2_gravityball"),
         collects = justPressed(event, "tarrow2_gravitycollect");
    bool isLeftClick = event.kind == InputEvent::Kind::MouseButton && event.button == MOUSE_LEFT;
    // While the Tarrow is disabled, such a press only tries to end that state, and neither key
    // counts as pressed.
    if (tarrow->disabled && (shoots || collects) && !isLeftClick) {
        tarrow->useTryCancelDisable();
        return use.clear();
    }
    if (shoots || collects) aimBy(event);
    if (shoots) ball.press();
    if (collects) collect.press();
    if (released(event, "tarrow2_gravityball") && ball.isDown()) {
        if (!ball.release())
            shooter->ballRelease();
        else if (!handled)
            shooter->ballHit();
    }
    if (released(event, "tarrow2_gravitycollect") && collect.isDown()) {
        if (!collect.release())
            shooter->collectRelease();
        else if (!handled)
            shooter->collectHit();
    }
}
