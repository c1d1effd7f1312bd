/*
 * Moves a thrown blade and the row of loads that hangs from it, until it sticks, docks or has no
 * loads left. In each step the loads are matched with the list of UIDs, then the host decides by
 * state while other peers follow, and last the chains and the picture are updated. `uids` says
 * what belongs to the carrier; `carriedCarryables` is rebuilt from it and holds only what exists
 * here. The host changes the state and then calls `tell`, which the other peers receive in
 * `onDropEvent`.
 */
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/CarryInfluence.h"
#include "content/shared/WeakList.h"
#include "content/tarrow/tarrow3/BladeFlight.h"
#include "content/tarrow/tarrow3/KunaiEffects.h"
#include "content/tarrow/tarrow3/ResourceChainManager.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/physics/Area.h"
#include "engine/render/Sprite.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/logger/Logger.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(KunaiCarrier, c) {}

namespace {
constexpr double CARRIER_COLLISION_RADIUS = 1; // pixels
constexpr double GRAVITY_MULTIPLIER = 0.5;     // factor for gravity on a carrier that has lost its hold
// After a save is read, or on a joining peer, the carrier waits this long for its loads.
constexpr double SECONDS_FOR_LATE_LOADS = 1;
constexpr double SETTLING_SPEED = 500;   // at which a client's copy moves to the host's resting place
constexpr double PAINTED_ANGLE = PI / 2; // added to each direction, as the picture points up
constexpr double TURNING_SPEED = 2;      // faster carriers point in the direction of flight
constexpr int MOST_LOADS_PASSED = 24;    // loads that a carrier may fly past in one step
} // namespace

void KunaiCarrier::onBuilt() {
    Super::onBuilt();
    sprite = child<Sprite>("KunaiSprite");
    flames = descendant<Node2D>("Flames");
    throwResources = child<Sound>("ThrowResources");
    rocketSound = child<Sound>("RocketSound");
    chainManager = child<ResourceChainManager>();
    chainManager->carrier = this;
    // The chain manager keeps a pointer to this very vector, so it sees each new row that
    // `takeLoads` assigns.
    chainManager->loads = &carriedCarryables;
    child<Area>("PickupArea")->bodyEntered.connect(this, &KunaiCarrier::meet);
}
void KunaiCarrier::onReady() {
    Super::onReady();
    Style->init(this);
    patience = SECONDS_FOR_LATE_LOADS;
    if (state == State::Flying) throwResources->startSound();
    // `show` plays the impact only when the state differs from `shown`. A carrier that is already
    // stuck at this point therefore makes no sparks or noise.
    shown = state;
}
void KunaiCarrier::onLeave() {
    // Walks over a copy, as `dropCarryInternal` takes the load out of the row.
    for (auto& load : std::vector(carriedCarryables))
        if (load) dropCarryInternal(load);
}

void KunaiCarrier::launch(Tarrow3& from, const std::vector<int>& loads, Vec2 aim, Vec2 start) {
    double speed = Data->real(from.playerId, ".tarrow3.carrierspeed");
    auto carrier = as<KunaiCarrier>(
        Level->drops->networkSpawn({.type = "kunaicarrier",
                                    .position = start,
                                    .team = from.teamId,
                                    .impulse = aim * speed,
                                    .gravityScale = Data->real(from.playerId, ".tarrow3.carriergravity")}));
    // Without a carrier nothing has been taken yet, so the loads stay with the jumper.
    if (!carrier) return;
    carrier->playerId = from.playerId;
    carrier->uids.assign(loads.begin(), loads.end());
    carrier->launchDirection = aim;
    // Stays 0 without the rocket, and then `fly` leaves the velocity to the impulse and gravity.
    if (bool(Data->ofOr(from.playerId, ".tarrow3.rocketcarrier", false))) carrier->rocketSpeed = speed;
    carrier->angle = aim.angle();
    carrier->takeLoads(0);
    // The fields above were set after the spawn and on the host only, so the other peers learn of
    // them, and of the loads, through this.
    carrier->tell();
}

// ---- its state, for other peers and for saves ----

void KunaiCarrier::tell() { dropEvent(getInitialData()); }
void KunaiCarrier::onDropEvent(const Bytes& event) {
    // The host's own state is the source of the event, so it must not be overwritten by it.
    if (isSimulatedHere()) return;
    setInitialData(event);
    takeLoads(0);
}

void KunaiCarrier::keep(SaveRecord& save) {
    Super::keep(save);
    // `place` is meant for peers and `speed` for saves. While the carrier is stuck, peers get the
    // resting place, otherwise the current position.
    Vec2 place = isSurfaceAnchored() || !save.isForPeers() ? restingPlace : position(), speed = velocity();
    save.as("generic", 150)("state", state, State::Lifting)("playerId", playerId)("carryable_uids", uids);
    save("launch_direction", launchDirection)("rocketSpeed", rocketSpeed)("angle", angle);
    save("onTile", onTile)("anchor_tile_coord", anchorCell)("anchor_uid", anchorUid);
    save("anchorOffset", anchorOffset).forPeers(place).forSaves("linear_velocity", speed);
    if (!save.isReading()) return;
    // A peer only needs the goal to which `tick` moves its copy. Waiting for a lost anchor, for
    // which `isRestored` stands, concerns a carrier read from a save.
    if (save.isForPeers()) {
        restingPlace = place;
        return;
    }
    isRestored = true;
    patience = SECONDS_FOR_LATE_LOADS;
    setVelocity(speed);
}

// ---- its loads ----

void KunaiCarrier::takeLoads(double dt) {
    patience -= dt;
    // The row is built anew in the order of `uids`, so a late load still gets its proper place.
    // With UIDs 7, 8, 9 and 8 not here yet, the row is 7, 9, and later 7, 8, 9.
    std::vector<Weak<Carryable>> row;
    for (uint16_t uid : uids) {
        Carryable* load = Level->drops->getDrop(uid);
        if (!load || load->isDying()) continue;
        row.emplace_back(load);
        if (load->isCarriedBy(this)) continue;
        // Previous carriers let go first. The loop uses a copy, because letting go may change
        // `carriedBy`.
        for (auto& other : std::vector(load->carriedBy)) {
            auto jumper = as<Tarrow3>(other.get());
            jumper ? jumper->passOn(load) : other ? other->dropCarryInternal(load) : void();
        }
        load->dissolveCarryInfluence();
        load->setCarriedBy(this);
        chainManager->setupCarryable(load);
    }
    carriedCarryables = row;
    // Only the host forgets UIDs, and only after the wait, since a missing load may still be on
    // its way.
    if (isSimulatedHere() && patience <= 0)
        std::erase_if(uids, [](uint16_t uid) { return !Level->drops->hasDrop(uid); });
}

void KunaiCarrier::dropCarryInternal(Carryable* load) {
    // The UID goes even if the carrier doesn't hold the load yet; otherwise the next `takeLoads`
    // would fetch it again.
    std::erase(uids, uint16_t(load->UID));
    if (!load->isCarriedBy(this)) return;
    ::forget(carriedCarryables, load);
    chainManager->detachBody(load);
    load->freeCarry(this);
    if (state == State::Unloading || state == State::Lifting) child<Sound>("Clack")->startSound();
}

bool KunaiCarrier::canDroneDetachCarryable(const Carryable* load) const {
    return isSurfaceAnchored() && !carriedCarryables.empty() && carriedCarryables.back().get() == load;
}

// ---- each step ----

void KunaiCarrier::tick(double dt) {
    takeLoads(dt);
    if (isSimulatedHere()) {
        // Tests `uids`, not the row: the row may be empty merely because the loads haven't
        // appeared yet.
        if (uids.empty()) return Level->drops->networkFreeDrop(UID);
        decide(dt);
    } else {
        followsHost = state == State::Flying || state == State::Homeward;
        // `followLoad` also moves the carrier. If it fails, the copy glides towards the host's
        // resting place instead.
        bool isThere = followsHost || (state == State::OnLoad && followLoad());
        if (!isThere) setPosition(position().moveToward(restingPlace, SETTLING_SPEED * dt));
    }
    chainManager->updateChains(dt, state == State::Flying ? velocity() : Vec2());
    show();
}

// Gives the carrier a ribbon in its player's colour.
void KunaiCarrier::dress() {
    Tarrow* owner = Tarrows->getTarrow(playerId);
    if (!owner || owner->colorId == ribbon) return;
    // Noted before the texture is looked up, so a missing picture isn't searched for again in
    // every step.
    ribbon = owner->colorId;
    std::string path = "content/tarrow/tarrow3/carrier-" + ribbon;
    if (Texture::exists(path)) sprite->setTexture(Texture::load(path));
}

void KunaiCarrier::burn(bool isRocket) {
    flames->setVisible(isRocket);
    isRocket ? rocketSound->startIfNotPlaying() : rocketSound->stopIfPlaying();
}

void KunaiCarrier::show() {
    dress();
    burn(state == State::Flying && rocketSpeed > 0);
    bool flies = state == State::Flying || state == State::Homeward;
    // A stuck or slow carrier keeps its last angle, as a velocity near zero gives no useful
    // direction.
    if (flies && velocity().length() > TURNING_SPEED) angle = velocity().angle();
    sprite->setRotation(angle + PAINTED_ANGLE);
    sprite->setVisible(state != State::Unloading);
    // What follows runs once per change of state, on each peer.
    if (std::exchange(shown, state) == state) return;
    flies ? throwResources->startIfNotPlaying() : throwResources->stop(true);
    if (!isSurfaceAnchored()) return;
    Vec2 ahead = Vec2::fromAngle(angle);
    // The normal of the wall isn't part of the state, so it is found again by a short sweep, from
    // 2 pixels before the resting place to 2 behind it. If that hits nothing, the burst points
    // back along the flight.
    auto wall = HighPrecisionCollision::sweep(CARRIER_COLLISION_RADIUS, restingPlace - ahead * 2,
                                              restingPlace + ahead * 2);
    KunaiImpactBurst::strike(*this, restingPlace, wall.collided ? wall.normal : -ahead, onTile);
    child<Sound>("KunaiCarrierImpactSound")->startSound();
}

// ---- decisions of the host ----

void KunaiCarrier::decide(double dt) {
    switch (state) {
    case State::Flying: return fly();
    case State::OnRock:
    case State::OnLoad:
        // The lift comes first, so that one that reaches a stuck carrier can still take its loads.
        if (!reachLift()) watchAnchor();
        return;
    default: unload(dt);
    }
}

void KunaiCarrier::fly() {
    // Set again in each step, so that gravity doesn't bend the path of a rocket.
    if (rocketSpeed > 0) setVelocity(launchDirection * rocketSpeed);
    // Both change the state when they succeed, so the search for walls must not run after them.
    if (reachHome() || reachLift()) return;
    // Right after the launch or `fallOn` there is no last position. `from` then equals the current
    // one, and nothing is swept.
    if (Vec2 from = std::exchange(lastPos, position()).value_or(position()); from != position()) strike(from);
}

// Lets the carrier stick in solid things, and in loads of another carrier that is stuck.
void KunaiCarrier::strike(const Vec2& from) {
    std::vector<uint64_t> passed{id()};
    constexpr uint32_t MASK = HighPrecisionCollision::SOLID | layerBit(Const::LAYER_CARRIED_DROP_COLLISION);
    // Each round sweeps the same way again, but ignores the loads found so far. The limit keeps a
    // dense heap of loads from costing too much in one step.
    for (int i = 0; i < MOST_LOADS_PASSED; ++i) {
        auto hit =
            HighPrecisionCollision::sweepAndSnap(CARRIER_COLLISION_RADIUS, from, position(), MASK, passed);
        if (!hit.collided || !hit.collider) return;
        auto load = as<Carryable>(hit.collider);
        auto holds = [this](auto& other) {
            auto carrier = as<KunaiCarrier>(other.get());
            return carrier && carrier != this && carrier->isSurfaceAnchored();
        };
        // A load only stops the blade if another carrier that is stuck holds it. Loose loads, the
        // carrier's own and those of jumpers are passed.
        if (load && std::ranges::none_of(load->carriedBy, holds)) {
            passed.push_back(load->id());
            continue;
        }
        auto tile = as<Tile>(hit.collider);
        // Solid things that aren't tiles also lead to `OnRock`, but with `onTile` false, and then
        // `watchAnchor` has no tile to check.
        onTile = tile;
        if (tile) anchorCell = tile->coord;
        // Kept relative to the load, so that the carrier can swing with it: with an offset of (4,
        // 0), a load that moves to (90, 60) puts the carrier at (94, 60).
        if (load) anchorUid = uint16_t(load->UID), anchorOffset = hit.snapPosition - load->globalPosition();
        return rest(load ? State::OnLoad : State::OnRock, hit.snapPosition);
    }
}

// Also used for docking at the lift and the Kolv. `tell` comes last, so that the peers get the
// finished state.
void KunaiCarrier::rest(State next, Vec2 place) {
    state = next;
    restingPlace = place;
    setPosition(place);
    setVelocity({});
    setFrozen(true);
    untilNext = waited = 0;
    tell();
}

void KunaiCarrier::fallOn() {
    if (std::exchange(isRestored, false))
        Logger->warn(onTile ? "KunaiCarrier could not restore anchor; switching to free state."
                            : "KunaiCarrier " + std::to_string(UID) +
                                  " could not restore anchor after deferred retry.");
    state = State::Flying;
    // Otherwise the next step would sweep from a place where the carrier was before it got stuck.
    lastPos.reset();
    gravityScale = GRAVITY_MULTIPLIER;
    setFrozen(false);
    setVelocity({});
    tell();
}

// Checks whether the carrier still sticks. If the rock that holds it breaks, it drops its loads. If the load
// in which it stuck is gone, it falls on.
void KunaiCarrier::watchAnchor() {
    // A restored carrier isn't frozen yet, and its resting place is taken from its position.
    if (isRestored && !isFrozen()) {
        restingPlace = position();
        setFrozen(true);
    }
    if (state == State::OnLoad) {
        if (followLoad())
            isRestored = false;
        else if (patience <= 0)
            fallOn();
        return;
    }
    if (!onTile || Level->map->getTile(anchorCell)) return void(isRestored = false);
    if (isRestored) { // when a save is read, the thing that holds the carrier may not exist yet
        if (patience <= 0) fallOn();
        return;
    }
    // Once this has emptied `uids`, `tick` removes the carrier.
    for (auto& load : std::vector(carriedCarryables))
        if (load) Level->drops->networkDropFromAll(load);
}

bool KunaiCarrier::followLoad() {
    Carryable* load = Level->drops->getDrop(anchorUid);
    auto holds = [](auto& other) {
        auto carrier = as<KunaiCarrier>(other.get());
        return carrier && carrier->isSurfaceAnchored();
    };
    // It isn't enough that the load exists: it must still hang on a stuck carrier. If a jumper has
    // taken it, the hold is lost.
    if (!load || std::ranges::none_of(load->carriedBy, holds)) return false;
    setPosition(load->globalPosition() + anchorOffset);
    return true;
}

// ---- a jumper who touches the stuck carrier gets its loads ----

void KunaiCarrier::meet(Body* body) {
    auto jumper = as<Tarrow3>(body);
    if (!jumper || !isSimulatedHere() || !isSurfaceAnchored()) return;
    // Put off until the contact has been dealt with, as handing over changes the loads. The jumper
    // may be gone by then, hence the weak reference.
    later([this, met = Weak<Tarrow3>(jumper)] {
        if (met) serve(*met);
    });
}

// Hands over as many loads as the jumper has places for, the last one first, so that their order stays the
// same.
void KunaiCarrier::serve(Tarrow3& jumper) {
    // A copy of the front of the row, as each drop shortens the row itself. With loads A, B, C, D
    // and two free places, B is given first, then A, while C and D stay.
    std::vector<Weak<Carryable>> given(carriedCarryables.begin(),
                                       carriedCarryables.begin() +
                                           long(std::min(jumper.freePlaces(), carriedCarryables.size())));
    for (size_t i = given.size(); i-- > 0;) {
        if (!given[i]) continue;
        Level->drops->networkDropFromAll(given[i]);
        Level->drops->networkPickup(given[i], jumper.playerId);
    }
}
