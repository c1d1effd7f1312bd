/*
 * Runs the bomb's fuse and its blast. The peer that simulates the bomb decides when it is armed,
 * disarmed or set off, and tell() sends each decision as an event of one byte. The state changes
 * in onDropEvent, not where the decision is made. Once exploded is set, ticks and further events
 * have no effect.
 */
#include "content/caves/bombcave/CaveBomb.h"
#include "content/caves/bombcave/ExplosionCaveBomb.h"
#include "content/map/Map.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(CaveBomb, c) {}

namespace {
constexpr double FUSE_SECONDS = 3, BLAST_DELAY_SECONDS = 0.1;
// A bomb that isn't burning explodes at once if it moves faster than this without a carrier.
constexpr double IMPACT_SPEED = 20;
constexpr int BLAST_CELLS = 30;
constexpr double FLAME_OFFSET_CELLS = 0.75;
} // namespace

void CaveBomb::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
}
void CaveBomb::onReady() {
    Super::onReady();
    Style->init(this);
    showState();
}

// ---- carriers ----

bool CaveBomb::canFocusCarry(std::string_view teamId) const {
    return !exploded && Super::canFocusCarry(teamId);
}
void CaveBomb::onCarried(Carrier* carrier) {
    setTeam(carrier->carryingTeam());
    // Only a burning bomb needs the event; picking up one that was never armed sends nothing.
    if (activated && isSimulatedHere()) tell(DISARM);
}
void CaveBomb::onDropped(Carrier*) {
    if (!exploded && isSimulatedHere()) tell(ARM);
}

// ---- each step ----

void CaveBomb::tick(double dt) {
    if (exploded) return;
    bool isLoose = !activated && !isCarried() && velocity().length() > IMPACT_SPEED;
    // The fuse runs down on every peer to keep the blinking in pace, but only the simulating peer
    // turns its end into an explosion.
    if (activated) untilExplosion -= dt;
    // Returning at once keeps showState away from a bomb that the event may already have freed.
    if (isSimulatedHere() && (isLoose || (activated && untilExplosion <= 0))) return tell(EXPLODE);
    showState();
}

// ---- the host's decisions, carried out on every peer ----

void CaveBomb::tell(DropEvent event) { dropEvent({uint8_t(event)}); }

void CaveBomb::onDropEvent(const Bytes& event) {
    // EXPLODE is the upper limit of this check, so it has to stay the last value of DropEvent.
    if (event.size() != 1 || event[0] > EXPLODE)
        return net().refuse("the event of a bomb", "it is cut short or makes no sense");
    if (exploded) return;
    if (event[0] == EXPLODE) return explode();
    event[0] == ARM ? activate() : deactivate();
    showState();
}

void CaveBomb::activate() {
    activated = true;
    // Arming always sets the full fuse: a bomb caught with one second left and then dropped again
    // burns for three.
    untilExplosion = maxUntilExplosion = FUSE_SECONDS;
    for (auto name : {"ActivateSound", "CountdownSound"}) child<Sound>(name)->startSound();
}
void CaveBomb::deactivate() {
    activated = false;
    untilExplosion = 0;
    for (auto name : {"ActivateSound", "CountdownSound"}) child<Sound>(name)->stopIfPlaying();
}

void CaveBomb::explode() {
    exploded = true;
    for (Vec2i way : {Vec2i::LEFT, Vec2i::RIGHT, Vec2i::UP, Vec2i::DOWN}) {
        // Only the server damages the rock, while each peer makes its own four flames.
        if (Network->isServer() && Level->map)
            Level->map->damageTileDirection(globalPosition(), way, BLAST_CELLS, teamId(),
                                            BLAST_DELAY_SECONDS);
        auto blast = makeScene<ExplosionCaveBomb>("content/caves/bombcave/ExplosionCaveBomb");
        blast->setPosition(position() + Vec2(way) * FLAME_OFFSET_CELLS * TILE_SIZE);
        blast->setRotation(Vec2(way).angle());
        // The flames join the parent, not the bomb, because the bomb frees itself below and they
        // must outlast it.
        parent()->add(blast);
        if (way == Vec2i::LEFT) blast->playSound();
    }
    free();
}

// ---- pictures: the blinking gets faster and faster ----

void CaveBomb::showState() {
    sprite->play(activated ? "activated" : "normal");
    // The speed rises from 0.3 with a full fuse to 2 at its end; with 1.5 of 3 seconds left it is
    // 1.15. The division is reached only for an activated bomb, for which activate() has set the
    // maximum.
    sprite->setSpeed(activated ? 0.3 + 1.7 * (1 - untilExplosion / maxUntilExplosion) : 1);
}

// When a saved run is loaded, the fuse of a burning bomb starts anew.
void CaveBomb::keep(SaveRecord& save) {
    Super::keep(save);
    save("activated", activated)("untilExplosion", untilExplosion)("maxUntilExplosion", maxUntilExplosion);
    save("exploded", exploded);
    if (!save.isReading()) return;
    if (exploded) return free();
    // A peer that joins keeps the time that is left, so its fuse agrees with the host's.
    if (activated && !save.isForPeers()) untilExplosion = maxUntilExplosion = FUSE_SECONDS;
    // Outside the tree nothing is lost by skipping this, as onReady calls showState later.
    if (isInTree()) showState();
}
