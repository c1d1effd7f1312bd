#include "content/tarrow/Tarrow.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/shared/Owned.h"
#include "stages/level/Level.h"
#include <algorithm>

REGISTER(Tarrow, c) { c.field("techId", &Tarrow::techId); }

void Tarrow::attachCarry(Carryable* carryable) { Level->drops->network_pickup(carryable, playerId); }
void Tarrow::dropCarry(Carryable* carryable) { Level->drops->network_drop(carryable, playerId); }

void Tarrow::_attachCarryInternal(Carryable* carryable) {
    if (carryable->isCarriedBy(this)) return;
    carriedCarryables.push_back(carryable);
    carryable->setCarriedBy(this);
}
void Tarrow::_dropCarryInternal(Carryable* carryable) {
    if (!carryable->isCarriedBy(this)) return;
    std::erase_if(carriedCarryables, [=](auto& each) { return each.get() == carryable; });
    carryable->freeCarry(this);
}

void Tarrow::addAddition(Node* addition) {
    if (auto owned = as<Owned>(addition)) {
        owned->teamId = teamId;
        owned->playerId = playerId;
    }
    add(addition);
}
