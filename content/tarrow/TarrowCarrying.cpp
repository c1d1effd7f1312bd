// The part of a Tarrow that carries drops. Kinds differ in what they take, how far they reach, and how drops
// hang on them.
#include "content/map/drops/Drops.h"
#include "content/shared/FreeToTake.h"
#include "content/shared/Usable.h"
#include "content/shared/WeakList.h"
#include "content/tarrow/Tarrow.h"
#include "game/Level.h"
#include "systems/network/Network.h"
#include <algorithm>

// ---- the drop that a press would take ----

bool Tarrow::canTake(Carryable& carryable) const {
    if (!isFreeToTake(carryable) || askedFor.isOpen(carryable.UID) || !carryable.canFocusCarry(teamId) ||
        !canCarry(carryable))
        return false;
    if (!carryable.isIn("usables")) return true;
    // A drop that is taken with the use key must also be near enough for that key.
    return holds(usables, carryable.markedNode<Usable>("usable"));
}

void Tarrow::updateCarryables() {
    std::erase_if(carryables, [](auto& each) { return !each; });
    Carryable* focus = focussedCarryable;
    if (focus && (!holds(carryables, focus) || !canTake(*focus))) unfocusCarryable();

    double reach = carryReach();
    Carryable* nearest = nullptr;
    for (auto& each : carryables) {
        if (!canTake(*each) || (!pickupType.empty() && each->carryableType != pickupType)) continue;
        if (each->globalPosition().distanceTo(globalPosition()) > reach) continue;
        if (!nearest || sortByDistance(each, nearest)) nearest = each;
    }
    if (!nearest || focussedCarryable == nearest) return;
    unfocusCarryable();
    focussedCarryable = nearest;
    nearest->focusCarry(this);
}

void Tarrow::unfocusCarryable() {
    if (auto carryable = std::exchange(focussedCarryable, {})) carryable->unfocusCarry(this);
}

// ---- taking ----

Carryable* Tarrow::takeFocussed() {
    if (!canAct()) return nullptr;
    updateCarryables();
    Carryable* taken = focussedCarryable;
    if (!taken || !hasFreeHands()) return nullptr;
    attachCarry(taken);
    return taken;
}
bool Tarrow::pickupHit() { return takeFocussed(); }
bool Tarrow::pickupHold() {
    Carryable* taken = takeFocussed();
    if (taken) pickupType = taken->carryableType;
    return taken;
}

void Tarrow::attachCarry(Carryable* carryable) {
    if (!askedFor.ask(*this, carryable->UID)) return;
    Level->drops->networkPickup(carryable, playerId);
    if (Network->isServer()) askedFor.end(carryable->UID); // the host has decided at once
}
void Tarrow::dropCarry(Carryable* carryable) { Level->drops->networkDrop(carryable, playerId); }

void Tarrow::attachCarryInternal(Carryable* carryable) {
    if (carryable->isCarriedBy(this)) return;
    askedFor.end(carryable->UID);
    if (focussedCarryable == carryable) unfocusCarryable();
    carriedCarryables.push_back(carryable);
    carryable->setCarriedBy(this);
    if (carryable->teamId() != teamId) carryable->setTeam(teamId);
    onAttached(carryable);
}

// Called twice for one load if the host and the player let go of it at the same moment.
void Tarrow::dropCarryInternal(Carryable* carryable) {
    if (!carryable->isCarriedBy(this)) return;
    forget(carriedCarryables, carryable);
    carryable->freeCarry(this);
    onDetached(carryable);
}
