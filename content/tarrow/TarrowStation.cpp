// The part of a Tarrow for its time at home: inside its Kolv, and in a seat.
#include "content/drop/Drop.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/network/Network.h"

bool Tarrow::getIsInsideKolv() const {
    Vec2 place = globalPosition();
    return virtuallyIsInsideKolv || place.y < Const::KOLV_CELLAR_ENTRANCE_Y ||
           Utils::isPositionInSecondaryStation(place, teamId);
}
void Tarrow::setIsVirtuallyInsideKolv(bool inside) {
    if (inside == virtuallyIsInsideKolv) return;
    virtuallyIsInsideKolv = inside;
    tellTeam(".event.tarrows.virtuallyinsidekolv", !inside, inside);
}

void Tarrow::enterStation(Seat* seat, bool dropResources) {
    station = seat;
    if (auto place = as<Node>(seat)) place->setAwake(true); // in single player, sitting down pauses the game
    if (tarrowSprite) tarrowSprite->hide();
    if (trailParticles) {
        trailParticles->restart();
        trailParticles->hide();
    }
    disableEffects();
    move = {};
    setGlobalPosition(seat->getTarrowPosition() + Vec2(0.5, 0));
    isInsideStation = true;
    tellTeam(".event.tarrows.insidestation");
    if (!dropResources) return;
    for (auto& carryable : std::vector(carriedCarryables))
        if (carryable && !carryable->masksLayer(Const::LAYER_KOLV_EXTERNAL)) handOver(*carryable);
}

// Hands a load over to the Kolv. Drops that the Kolv wants float into it by themselves; other loads are only
// let go. All peers run this, but only the host tells `Drops`.
void Tarrow::handOver(Carryable& carryable) {
    auto drop = as<Drop>(&carryable);
    Kolv* kolv = Level->getKolv(teamId);
    DropTarget* target = drop && kolv ? kolv->getDropTarget(drop->type) : nullptr;
    if (target) {
        drop->setMasksLayer(Const::LAYER_DROP_COLLISION, false); // several loads would block one another
        if (drop->type == Const::PACK)                           // too large for the entrance
            drop->setMasksLayer(Const::LAYER_DROP_KOLV_BORDER, false);
        drop->dropTargetRef = target;
        if (Network->isServer()) Level->drops->networkSetIndependent(drop, true);
    }
    if (Network->isServer()) dropCarry(&carryable);
}

void Tarrow::exitStation() {
    if (!GameWorld->lost) show();
    if (auto place = as<Node>(getStation())) place->setAwake(false);
    station = nullptr;
    isInsideStation = false;
    tellTeam(".event.tarrows.insidestation");
    if (trailParticles) trailParticles->show();
    if (tarrowSprite) tarrowSprite->show();
    enableEffects();
    placeNameTag();
}
