/*
 * Shows and completes the hints for the jumper. In each hint, processTrigger tests whether the
 * moment for its lesson has come, and processConfirm whether the player has done what it teaches.
 * Both poll the Tarrow3 behind jumper(), which may be null. Two hints also keep a number from an
 * earlier check, to notice a change.
 */
#include "content/tarrow/tarrow3/tutorial/Tarrow3Hints.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "systems/Utils.h"
#include <algorithm>

REGISTER(Tarrow3Tutorial, c) {}
REGISTER(Tarrow3Hint, c) { c.field("lesson", &Tarrow3Hint::lesson); }
REGISTER(Tarrow3CarryTutorial, c) {}
REGISTER(Tarrow3MiningTutorial, c) {}
REGISTER(Tarrow3JumpTutorial, c) {}
REGISTER(Tarrow3GadgetPickupTutorial, c) {}
REGISTER(Tarrow3RopeTutorial, c) {}
REGISTER(Tarrow3ShurikenTutorial, c) {}

void Tarrow3Tutorial::onReady() {
    Super::onReady();
    splitTutorialText("level.tutorial.tarrow3.bombs.desc1", "LabelDesc1_1", "LabelDesc1_2");
    splitTutorialText("level.tutorial.tarrow3.rope.desc1", "LabelDesc2_1", "LabelDesc2_2");
    splitTutorialText("level.tutorial.tarrow3.rope.desc2", "LabelDesc2_3", "LabelDesc2_4");
    splitTutorialText("level.tutorial.tarrow3.carry.desc1", "LabelDesc3_1", "LabelDesc3_2");
}

Tarrow3* Tarrow3Hint::jumper() const { return as<Tarrow3>(tutorialParent.get()); }
// Uses jumper() without a null check, so callers test it first.
bool Tarrow3Hint::isOut(double deeperThan, double fartherThan) const {
    Vec2 place = Utils::getPositionRelativeToKolv(jumper()->position(), jumper()->teamId);
    return place.y > deeperThan || std::abs(place.x) > fartherThan;
}

// With `ore` false this looks for a thing that is not a resource, not for the absence of ore: an
// empty list or expired entries give false either way.
static bool hasOre(const std::vector<Weak<Carryable>>& things, bool ore) {
    return std::ranges::any_of(
        things, [ore](auto& each) { return each && (each->carryableType == "resource") == ore; });
}

bool Tarrow3CarryTutorial::processTrigger(double) {
    if (jumper() && hasOre(jumper()->carriedCarryables, true)) trigger();
    return triggered;
}
void Tarrow3CarryTutorial::processConfirm(double) {
    if (!jumper()) return;
    size_t carried = jumper()->carriedCarryables.size();
    // The exchange stands before `triggered` so that the count stays current while the hint waits.
    // Going from 3 things to 2 confirms.
    if (carried < std::exchange(carriedBefore, carried) && triggered) confirm();
}

bool Tarrow3MiningTutorial::processTrigger(double) { return jumper() && !jumper()->isInsideKolv; }
void Tarrow3MiningTutorial::processConfirm(double) {
    // A running cooldown is the sign that the kunai was used.
    if (jumper() && !jumper()->cooldownManager->isReady("kunai")) confirm();
}

bool Tarrow3JumpTutorial::processTrigger(double) {
    if (!jumper()) return false;
    int64_t iron = Data->getInventory("iron", jumper()->teamId);
    // A stock that grows from 4 to 7 triggers, even close to the Kolv.
    return isOut(150, 85) || iron > std::exchange(ironBefore, iron);
}
void Tarrow3JumpTutorial::processConfirm(double) {
    if (jumper() && jumper()->jumpAscending) confirm();
}

bool Tarrow3GadgetPickupTutorial::processTrigger(double) {
    return jumper() && hasOre(jumper()->carryables, false);
}
void Tarrow3GadgetPickupTutorial::processConfirm(double) {
    if (jumper() && hasOre(jumper()->carriedCarryables, false)) confirm();
}

bool Tarrow3RopeTutorial::processTrigger(double) { return jumper() && isOut(200, 170); }
void Tarrow3RopeTutorial::processConfirm(double) {
    if (jumper() && !jumper()->cooldownManager->isReady("rope")) confirm();
}

bool Tarrow3ShurikenTutorial::isUnlocked() const {
    return jumper() && bool(Data->ofOr(jumper()->playerId, ".tarrow3.hasshuriken", false));
}
bool Tarrow3ShurikenTutorial::processTrigger(double) {
    // Waits for a ready special, because a cooldown already running would pass the test in
    // processConfirm.
    return isUnlocked() && !jumper()->isInsideKolv && jumper()->cooldownManager->isReady("kunai_special");
}
void Tarrow3ShurikenTutorial::processConfirm(double) {
    if (isUnlocked() && !jumper()->cooldownManager->isReady("kunai_special")) confirm();
}
