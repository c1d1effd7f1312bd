// The part of the sphere shooter that pulls ore near, tows it, and sends it off as one bundle.
#include "content/map/drops/Drops.h"
#include "content/shared/FreeToTake.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow2/Bundle.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/physics/Shape.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"

namespace {
// Ore and other loads take separate ways: ore is pulled in and shot as a bundle, while canCarry
// accepts only what isn't ore.
bool isOre(const Carryable& carryable) { return carryable.carryableType == "resource"; }
} // namespace

// ---- the key ----

bool Tarrow2::isAboveEntrance() const { return globalPosition().y < Const::KOLV_CUPOLA_ENTRANCE_Y; }

void Tarrow2::collectHold() {
    // The pickup is tried only when no charge is left, and a successful one prevents the pull.
    // While an earlier pull is still fading, the key resumes it from the charge that remains.
    if (disabled || isAboveEntrance() || (collectCharge == 0 && pickupHit()) || chargingCollect) return;
    chargingCollect = true;
}
// This may be called at any time, even if nothing is being pulled. The charge itself stays and
// fades in updateCollectCharge.
void Tarrow2::collectRelease() { chargingCollect = false; }

// ---- the pull, on all peers ----

void Tarrow2::updateCollectCharge(double dt) {
    constexpr double FULL_CHARGE_REACH = 40, BODY_RADIUS = 8;
    if (chargingCollect && isAboveEntrance()) collectRelease();
    if (chargingCollect) {
        // The charge grows by 0.3 a second at first and by 0.1 near the end, so a full one takes
        // about 5.5 seconds. It fades by 1 a second, so a full one is gone after one second.
        collectCharge = std::min(1.0, collectCharge + (1 + 2 * (1 - collectCharge)) * dt * 0.1);
        // The loop runs over a copy, because draw may take ore and so change the list.
        for (auto& each : std::vector(carryables))
            if (each && isOre(*each) && isFreeToTake(*each) && each->canFocusCarry(teamId)) draw(*each, dt);
    } else
        collectCharge = std::max(0.0, collectCharge - dt);
    // The reach follows the charge: 8 without any, 28 at half and 48 at full charge.
    carryDropsArea->setCircle(FULL_CHARGE_REACH * collectCharge + BODY_RADIUS);
    // Exactly one of the two areas is on: the one for ore during a pull, the other one the rest of
    // the time.
    carryDropsArea->setOff(!chargingCollect);
    carryNotDropsArea->setOff(chargingCollect);
}

// Plays a hum while the Tarrow pulls ore or has loads.
void Tarrow2::soundPull() {
    constexpr double LOADED_DECIBELS = -5, PITCH_RISE = 0.6;
    // The exchange stores the new state and returns the old one, so these sounds start or stop
    // only when the state changes, not on each call.
    if (std::exchange(hasBegunToPull, chargingCollect) != chargingCollect) {
        auto grows = child<Sound>("ChargeCollectStart");
        chargingCollect ? grows->startSound() : grows->stopIfPlaying();
        if (chargingCollect) child<Sound>("InitPull")->startSound();
    }
    chargeCollectAmbience->setAdditionalPitch(PITCH_RISE * collectCharge);
    chargeCollectAmbience->setAdditionalVolume(chargingCollect ? 0 : LOADED_DECIBELS);
    bool hums = chargingCollect || !carriedCarryables.empty();
    hums ? chargeCollectAmbience->startIfNotPlaying() : chargeCollectAmbience->stopIfPlaying();
}

void Tarrow2::draw(Carryable& ore, double dt) {
    constexpr double GROWTH_PER_SECOND = 5, TAKING_DISTANCE = 48, TAKING_STRENGTH = 0.9, STRONGEST_PULL = 4;
    auto influence = ore.getOrCreateCarryInfluence(this);
    if (!influence) return;
    // The local value isn't capped, unlike the stored one. From 0 it takes 0.18 seconds to reach
    // the 0.9 needed for taking, so ore isn't taken at the first touch.
    double strength = influence->strength + GROWTH_PER_SECOND * dt;
    influence->strength = std::min(1.0, strength);
    influence->beingPulled = true;
    Vec2 way = globalPosition() - ore.globalPosition();
    if (strength >= TAKING_STRENGTH && way.length() < TAKING_DISTANCE) return take(ore);
    // The limit is 1 at a strength of 0.25 and 8 at full strength. Ore closer than the limit gets
    // a push only as long as its distance. Only the peer that simulates the ore pushes it.
    if (ore.isSimulatedHere())
        ore.impulse(way.limitLength(std::pow(STRONGEST_PULL * influence->strength, 1.5)));
}

// Takes the ore. If it belongs to a bundle, takes the whole bundle. Only the player's own peer asks the host.
void Tarrow2::take(Carryable& ore) {
    if (!isPlayedHere()) return;
    std::vector<Carryable*> all{&ore};
    // The influence exists here, because draw has fetched or created it before. The members
    // replace the single ore, so a bundle is never torn apart by taking one piece.
    if (auto bundle = as<Bundle>(ore.getCarryInfluence()->getBundle())) all = bundle->members();
    for (Carryable* each : all) attachCarry(each);
}

// ---- its loads ----

bool Tarrow2::canCarry(const Carryable& carryable) const { return !isOre(carryable); }

void Tarrow2::onAttached(Carryable* carryable) {
    // The load leaves its bundle first, so that it follows only the Tarrow from now on.
    if (auto influence = carryable->getOrCreateCarryInfluence(this)) influence->exitBundle();
    carryable->addPhysicsOverride({.creator = this, .linearDamp = 2, .angularDamp = 2, .gravityScale = 0});
    child<Sound>("Pickup")->startSound();
}

// Pulls the loads, which circle behind the Tarrow. A load that is stuck is left behind.
void Tarrow2::pullLoads() {
    constexpr double LOST_DISTANCE = 150, STRONGEST_PULL = 20, SWIRL_SHARE = 0.1;
    // The loop runs over a copy, because dropCarry may change the list.
    for (auto& each : std::vector(carriedCarryables)) {
        if (!each || !each->isSimulatedHere()) continue;
        Vec2 way = globalPosition() - each->globalPosition();
        double far = way.length();
        if (far > LOST_DISTANCE) {
            dropCarry(each);
            continue;
        }
        // The pull grows with the square of the distance: 1 at 10, 4 at 20, and the full 20 from
        // about 45 on. The sideways tenth added below makes the loads circle instead of swinging
        // straight through the Tarrow.
        Vec2 pull = way.normalized() * std::min(far * far * 0.01, STRONGEST_PULL);
        each->impulse(pull + pull.orthogonal() * SWIRL_SHARE);
    }
}

// Drops the load that is nearest to where the player aims, and throws it in that direction. Called when the
// Tarrow carries no ore.
bool Tarrow2::letGoOfFind() {
    constexpr double AIM_DISTANCE = 50, THROW_SPEED = 150;
    // Without an aim the goal is the Tarrow's own position, so the closest load is dropped, and it
    // isn't thrown.
    Vec2 aim = getAimDirection("aim2_snap"), goal = globalPosition() + aim * AIM_DISTANCE;
    Carryable* nearest = nullptr;
    for (auto& each : carriedCarryables)
        if (each && (!nearest ||
                     each->globalPosition().distanceTo(goal) < nearest->globalPosition().distanceTo(goal)))
            nearest = each;
    if (!nearest) return false;
    dropCarry(nearest);
    child<Sound>("Drop")->startSound();
    // Subtracting the load's velocity leaves just the change that brings it to a speed of 150
    // along the aim.
    if (aim != Vec2()) Level->drops->networkThrowDrop(nearest->UID, aim * THROW_SPEED - nearest->velocity());
    return true;
}

void Tarrow2::shootBundle(const std::vector<Carryable*>& loads) {
    // The pull has to end first, or it could draw in the ore that is just being sent off.
    collectRelease();
    Vec2 aim = getAimDirection("aim2_snap");
    // A bundle is led only if the player gives no direction and owns the upgrade.
    bool isLed = aim == Vec2() && has(".tarrow2.bundleguide");
    Level->drops->networkBundle(loads, aim, isLed, playerId);
    // Both effects grow with the load. Three loads shake by 60 and push the Tarrow back by 30; the
    // shaking stops growing at four loads, the recoil doesn't. Without an aim there is no recoil.
    InputSystem->shakeTarget(this, std::min(80.0, 20.0 * double(loads.size())), 0.2);
    move -= aim * (10 * double(loads.size()));
    synchronizer->networkRpc(remote(this, &Tarrow2::playBundleSound, int(loads.size())), true);
}
void Tarrow2::playBundleSound(int groupSize) {
    constexpr int LARGEST_SMALL_BUNDLE = 4, LARGEST_MEDIUM_BUNDLE = 14;
    // Up to 4 loads sound small, 5 to 14 medium, and 15 or more big.
    child<Sound>(groupSize <= LARGEST_SMALL_BUNDLE    ? "BundleShotSmall"
                 : groupSize <= LARGEST_MEDIUM_BUNDLE ? "BundleShotMedium"
                                                      : "BundleShotBig")
        ->startSound();
}
