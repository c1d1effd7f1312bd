/*
 * Polls the Tarrow1 that is the tutorial's parent to decide when each hint is triggered and when
 * it is confirmed. Without such a parent, neither happens.
 */
#include "content/tarrow/tarrow1/Tarrow1Tutorials.h"
#include "content/tarrow/tarrow1/Tarrow1.h"

REGISTER(Tarrow1PickupTutorial, c) {}
REGISTER(Tarrow1DropTutorial, c) {}

static Tarrow1* driller(const Tutorial& tutorial) { return as<Tarrow1>(tutorial.tutorialParent); }

void Tarrow1PickupTutorial::onReady() {
    splitTutorialText("level.tutorial.pickup.popup_1", "Label1", "Label2");
}
bool Tarrow1PickupTutorial::processTrigger(double) {
    return driller(*this) && !driller(*this)->carryables.empty();
}
void Tarrow1PickupTutorial::processConfirm(double) {
    if (driller(*this) && !driller(*this)->carriedCarryables.empty()) confirm();
}

void Tarrow1DropTutorial::onReady() { splitTutorialText("level.tutorial.drop.popup_2", "Label1", "Label2"); }
bool Tarrow1DropTutorial::processTrigger(double) {
    constexpr double HEAVY_LOAD_SLOWDOWN = 0.5; // share of the Tarrow's speed that the loads take away
    return driller(*this) && driller(*this)->getCarrySlowdown() > HEAVY_LOAD_SLOWDOWN;
}
void Tarrow1DropTutorial::processConfirm(double) {
    if (!driller(*this)) return;
    size_t carried = driller(*this)->carriedCarryables.size();
    // Stores the new count on each call and confirms only when it has fallen. Going from 2 loads
    // to 3 just updates carriedBefore; going from 3 to 2 confirms. Starting at 0, the first call
    // can't confirm.
    if (carried < std::exchange(carriedBefore, carried)) confirm();
}
