/*
 * Keeps a charge for each player in Data, where the host alone fills it over time, up to a limit
 * that the team can raise. Setting off the blaster takes one whole charge and tells the peers to
 * create the explosion at the place the host names.
 */
#include "content/gadgets/suitblaster/SuitBlaster.h"
#include "content/gadgets/suitblaster/SuitblasterExplosion.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Synchronizer.h"
#include "systems/telemetry/Backend.h"

REGISTER(SuitBlaster, c) {
    c.remote("spawnSuitBlasterExplosion", &SuitBlaster::spawnSuitBlasterExplosion, FromHost);
}

void SuitBlaster::onReady() {
    // Players who return and loaded runs keep their charge: only new players get a full one.
    if (Network->isServer() && !Data->has(playerId, ".suitblaster.charge")) setCharge(1);
    // Read before following, so that a first report of the same value counts as no change.
    maxCharge = Data->ofOr(teamId, ".suitblaster.maxcharge", 1).real();
    Data->follow(this, teamId + ".suitblaster.maxcharge", &SuitBlaster::setMaxCharge);
    Level->addTutorial(this, "suitblaster", playerId);
}

// ---- loading ----

double SuitBlaster::charge() const { return Data->ofOr(playerId, ".suitblaster.charge", 0).real(); }
void SuitBlaster::setCharge(double charge) { Data->apply(playerId, ".suitblaster.charge", charge); }

void SuitBlaster::setMaxCharge(double most) {
    // Raising the limit also gives the gain at once: from 1 to 2, a charge of 0.4 becomes 1.4.
    double more = most - std::exchange(maxCharge, most);
    if (more != 0 && Network->isServer()) setCharge(std::min(charge() + more, most));
}

void SuitBlaster::frame(double dt) {
    if (!Network->isServer() || charge() >= maxCharge || GameWorld->softPaused(teamId)) return;
    double speed = Data->ofOr(teamId, ".suitblaster.chargespeed", 0).real(),
           bonus = Data->ofOr(teamId, ".suitblaster.chargespeedpercharge", 0).real();
    // Speed means charges per time between waves, and each full charge held adds the bonus. Speed
    // 2, bonus 0.5 and charge 1.3 give 2 * 1.5 = 3, or 0.05 per second with 60 seconds between
    // waves.
    speed *= (1 + std::floor(charge()) * bonus) / GameWorld->getTimeBetweenWaves(teamId);
    setCharge(std::min(charge() + speed * dt, maxCharge));
}

// ---- a press ----

void SuitBlaster::pressed() { child<Sound>("PressSound")->startSound(); }
void SuitBlaster::setOff(Tarrow& wearer) {
    setCharge(charge() - 1);
    Backend->event("gadget_used", {{"gadget", "suitblaster"}});
    GameWorld->incrementRunStat("suitblasts_used", teamId);
    child<Synchronizer>()->networkRpc(remote(this, &SuitBlaster::spawnSuitBlasterExplosion,
                                             wearer.globalPosition(), wearer.moveDirectionInput),
                                      HERE_TOO);
}

// The host sends the place of the blast, as the wearer may be a few tiles away from it on other peers.
void SuitBlaster::spawnSuitBlasterExplosion(Vec2 place, Vec2 way) {
    // Without a map there is nothing to hold the blast.
    if (!Level->map) return;
    soundPress();
    auto blast = makeScene<SuitblasterExplosion>("content/gadgets/suitblaster/SuitblasterExplosion");
    blast->teamId = teamId;
    blast->dir = way;
    // The blast becomes a child of the map, so the global place has to be turned into the map's
    // coordinates.
    blast->setPosition(Level->map->toLocal(place));
    Level->map->add(blast);
}
