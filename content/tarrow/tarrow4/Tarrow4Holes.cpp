// The part of the fourth Tarrow that makes holes for goblins. With free hands it punches a hole into an open
// cell, and knocks on a finished one to call a squad. Its player's peer decides; the others only show it.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/GoblinHole.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/TileHitSounds.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "engine/net/Call.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"

namespace {
using Settings = Tarrow4GameplaySettings;

// The first hole of a group that is in reach and meets a condition.
template <class Fits> Node2D* findHole(const std::string& group, Vec2 place, double reach, Fits fits) {
    for (Node* node : tree().group(group)) {
        auto hole = as<GoblinHole>(node);
        auto there = node->as2D();
        if (hole && there && !hole->isEntranceHole && fits(*hole) &&
            there->globalPosition().distanceTo(place) < reach)
            return there;
    }
    return nullptr;
}
} // namespace

GoblinCaller* Tarrow4::goblins() const {
    Kolv* kolv = Level->getKolv(teamId);
    return kolv ? as<GoblinCaller>(kolv->child("Goblins")) : nullptr;
}

// Waits until the Kolv has its goblins, then adds the hints for new players.
void Tarrow4::meetGoblins() {
    if (!initialized || !goblins()) return;
    knowsGoblins = true;
    for (auto tutorial : {"tarrow4_intro", "tarrow4_move", "tarrow4_hole", "tarrow4_squad"})
        Level->addTutorial(this, tutorial, playerId);
}

// An unfinished hole of either team.
Node2D* Tarrow4::findOverlappingHole(Vec2 place) const {
    return findHole("goblin_holes", place, Settings::HOLE_CANCEL_DISTANCE, [](auto& hole) {
        return hole.holeState == GoblinHole::INCOMPLETE && hole.punchCount < Settings::HOLE_TOTAL_PUNCHES;
    });
}
Node2D* Tarrow4::findHoleInRange(Vec2 place) const {
    return findHole(teamId + "-goblin_holes", place, Settings::SQUAD_TRIGGER_RANGE, [](auto& hole) {
        return hole.holeState == GoblinHole::DUG_OUT || hole.digAnimationPending;
    });
}

// ---- start and end ----

void Tarrow4::networkStartHolePunch() {
    if (isSpawningHole || !canAct() || !goblins()) return;
    Map* map = Level->map;
    Vec2i cell = map->getTileCoord(globalPosition());
    if (!map->isTileEmpty(cell) || map->isLandmarkTile(cell)) return;
    Node2D* unfinished = findOverlappingHole(map->getTilePos(cell));
    if (unfinished) cell = map->getTileCoord(unfinished->globalPosition());
    bool knocks = !unfinished && findHoleInRange(map->getTilePos(cell));
    setTask({knocks ? Work::Knock : Work::Punch, cell, {}, task.tilePunchCount});
}
void Tarrow4::networkStopHolePunch() {
    if (isSpawningHole) rest();
}

void Tarrow4::beginPunching() {
    Vec2 place = Level->map->getTilePos(task.cell);
    punching = {.arm = tentacles->getFarthestAvailableTentacle(place)};
    if (task.work == Work::Punch && globalPosition().distanceTo(place) < Settings::HOLE_RETREAT_DISTANCE)
        punching.retreat = Settings::HOLE_RETREAT_TIMEOUT;
    if (punching.arm) punching.arm->setMiningMode(Tentacle::Target{place, true});
}
void Tarrow4::endPunching() {
    if (punching.arm) punching.arm->leaveMiningMode();
    punching = {};
}

// ---- each step ----

// The direction in which the Tarrow moves while it punches: at first away from the hole.
Vec2 Tarrow4::punchingWay() const {
    if (punching.retreat <= 0) return moveDirectionInput;
    Vec2 away = globalPosition() - Level->map->getTilePos(task.cell);
    return away == Vec2() ? Vec2::UP : away.normalized();
}

void Tarrow4::punchHole(double dt) {
    double distance = globalPosition().distanceTo(Level->map->getTilePos(task.cell));
    if (isPlayedHere() && distance > Settings::HOLE_CANCEL_DISTANCE) return networkStopHolePunch();
    if (punching.retreat > 0) {
        punching.retreat -= dt;
        if (punching.retreat > 0 && distance < Settings::HOLE_RETREAT_DISTANCE) return;
        punching.retreat = 0;
    }
    if (punching.landsIn > 0 && (punching.landsIn -= dt) <= 0) {
        task.work == Work::Knock ? knockLands() : punchLands();
        if (!isSpawningHole) return;
    }
    punching.pause -= dt;
    if (punching.pause > 0 || !punching.arm || !punching.arm->canHit()) return;
    bool knocks = task.work == Work::Knock;
    punching.pause = Settings::HOLE_PUNCH_BASE_INTERVAL / (knocks ? Settings::SURFACE_PUNCH_SPEED_SCALE : 1);
    punching.landsIn = Settings::HOLE_SPAWN_PUNCH_DURATION * Settings::HOLE_PUNCH_HIT_PERCENT;
    punching.arm->startHit(Settings::HOLE_SPAWN_PUNCH_DURATION);
    if (knocks || !isPlayedHere() || punching.isBegun) return;
    punching.isBegun = true;
    Vec2 place = Level->map->getTilePos(task.cell);
    if (!findOverlappingHole(place)) goblins()->spawnHole(playerId, place);
}

// Called for each punch. A client gets its new hole from the host a moment later. Until then it counts the
// punches, and then adds them to the hole.
void Tarrow4::punchLands() {
    auto thud = tileHitSounds->child<Sound>("TileHitPitch");
    thud->setAdditionalPitch(Settings::HOLE_PUNCH_PITCH - 1);
    for (auto sound : {thud, tileHitSounds->child<Sound>("TileHitHardness0"), child<Sound>("HolePunch")})
        sound->startSound();
    if (!isPlayedHere()) return;
    if (punching.hole.gone()) return networkStopHolePunch(); // the hole has closed
    if (!punching.hole) punching.hole = findOverlappingHole(Level->map->getTilePos(task.cell));
    ++punching.count;
    auto hole = as<GoblinHole>(punching.hole);
    for (; hole && punching.count > 0; --punching.count) hole->receivePunch();
    if (hole && hole->punchCount >= Settings::HOLE_TOTAL_PUNCHES) networkStopHolePunch();
}

void Tarrow4::knockLands() {
    child<Sound>("KnockSound")->startSound();
    Node2D* place = findHoleInRange(Level->map->getTilePos(task.cell));
    auto hole = as<GoblinHole>(place);
    if (hole) hole->pulse();
    if (++punching.count < Settings::SQUAD_TRIGGER_KNOCK_COUNT) return;
    punching.count = 0;
    if (!hole || hole->holeState != GoblinHole::DUG_OUT || !isPlayedHere() ||
        Data->ofOr(playerId, ".tarrow4.holesquad", 0).real() <= 0 || std::exchange(punching.hasAsked, true))
        return;
    auto squads = goblins()->getSquadData(playerId);
    bool isBusy =
        std::ranges::any_of(squads, [&](auto& squad) { return squad.hole == place && squad.remaining > 0; });
    if (isBusy || double(squads.size()) >= Data->ofOr(playerId, ".tarrow4.squadcount", 1).real()) return;
    goblins()->networkTriggerSquad(this, place);
}
void Tarrow4::soundHorn() { synchronizer->networkRpc(remote(this, &Tarrow4::callSquad), true); }
void Tarrow4::callSquad() {
    child<Sound>("CBSquad_summon")->startSound();
    squadTriggered();
}
