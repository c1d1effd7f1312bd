// The part of the jumper that carries loads. They hang behind it in a row, the newest first, until a heavy
// blade takes them home.
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/shared/CarryInfluence.h"
#include "content/shared/Carryable.h"
#include "content/shared/WeakList.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/carryline/CarrylineBreak.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "content/tarrow/tarrow3/ResourceChainManager.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/data/Content.h"
#include "systems/network/Network.h"
#include <algorithm>

namespace {
constexpr double AUTO_CARRYABLE_PICKUP_RADIUS = 10;
constexpr double GADGET_THROW_IMPULSE = 45;

bool isOre(const Carryable& carryable) { return carryable.carryableType == "resource"; }
} // namespace

// ---- taking ----

size_t Tarrow3::freePlaces() const {
    auto limit = size_t(std::max(0.0, bonus(".tarrow3.carrylimit")));
    return limit - std::min(limit, carriedCarryables.size());
}

// Loads that hang on a carrier blade can't be taken one by one: the blade hands them over when the jumper
// touches it.
bool Tarrow3::canCarry(const Carryable& carryable) const {
    return !carryable.isCarried() && bonus(".tarrow3.carrylimit") > 0;
}

void Tarrow3::automaticPickup() {
    constexpr double RUNNING_SPEED = 50, ROLLING_SPEED = 17;
    if (!isPlayedHere() || pressingThrow || freePlaces() == 0) return;
    for (auto& each : std::vector(carryables)) {
        if (!each || !isOre(*each) || !canCarry(*each) || !each->canFocusCarry(teamId)) continue;
        if (each->hasCarryInfluence() &&
            (each->velocity().length() > ROLLING_SPEED || velocity().length() > RUNNING_SPEED))
            return;
        bool isWanted = (pickupType.empty() || pickupType == each->carryableType) && !each->isIn("usables");
        if (isWanted && each->globalPosition().distanceTo(globalPosition()) <= AUTO_CARRYABLE_PICKUP_RADIUS)
            attachCarry(each);
    }
}

void Tarrow3::onAttached(Carryable* carryable) {
    carryable->dissolveCarryInfluence();
    std::ranges::rotate(carriedCarryables, carriedCarryables.end() - 1); // the newest load comes first
    chainManager->setupCarryable(carryable);
    child<Sound>("Pickup")->startSound();
    size_t limit = size_t(std::max(0.0, bonus(".tarrow3.carrylimit")));
    if (isPlayedHere() && carriedCarryables.size() > limit)
        later([this, load = Weak<Carryable>(carryable)] {
            if (load && load->isCarriedBy(this)) dropCarry(load);
        });
}

void Tarrow3::onDetached(Carryable* carryable) {
    chainManager->detachBody(carryable);
    if (handsOver) return;
    child<Sound>("Drop")->startSound();
    if (auto snap = makeScene<CarrylineBreak>(content::CARRYLINE_BREAK)) {
        snap->target = carryable->globalPosition();
        snap->setPosition(position());
        parent()->add(snap);
    }
}
void Tarrow3::passOn(Carryable* load) {
    handsOver = true;
    dropCarryInternal(load);
    handsOver = false;
}

// Sorts the loads in the order of `uids`. Loads that `uids` doesn't contain are newer, and stay in front.
bool Tarrow3::arrangeLoad(const std::vector<int>& uids) {
    auto place = [&](const Weak<Carryable>& load) {
        auto found = load ? std::ranges::find(uids, load->UID) : uids.end();
        return found == uids.end() ? -1 : found - uids.begin();
    };
    std::ranges::stable_sort(carriedCarryables, {}, place);
    return std::ranges::count_if(carriedCarryables, [&](auto& load) { return place(load) >= 0; }) ==
           std::ssize(uids);
}

// ---- in tow ----

void Tarrow3::updateCarry(double dt) {
    looks.creak(dropLost());
    chainManager->updateChains(dt, velocity());
}

// Lets go of loads that fly home or hang too far off. Returns the longest gap that remains in the row, in
// pixels.
double Tarrow3::dropLost() {
    Vec2 previous = globalPosition();
    double longest = 0;
    for (auto& each : std::vector(carriedCarryables)) {
        if (!each) continue;
        // The lines of a seated jumper don't break, as its seat may ride up faster than the loads.
        double length = previous.distanceTo(each->globalPosition());
        if (each->independent && isPlayedHere())
            dropCarry(each);
        else if (length > MAX_CARRY_LINE_LENGTH && !isInsideStation && Network->isServer()) {
            dropCarry(each);
            child<Sound>("CarryLineBreak")->startSound();
        } else {
            longest = std::max(longest, length);
            previous = each->globalPosition();
        }
    }
    return longest;
}

// ---- sending loads off ----

bool Tarrow3::deploySingleCarrier() {
    if (carriedCarryables.empty() || !canAct()) return false;
    auto isFind = [](auto& each) { return each && !isOre(*each); };
    auto find = std::ranges::find_if(carriedCarryables, isFind);
    find == carriedCarryables.end() ? deployKunaiCarrier() : throwCarryable(*find);
    return true;
}

void Tarrow3::throwCarryable(Carryable* carryable) {
    Vec2 aim = getAimDirection("aim2_snap").normalized();
    if (aim == Vec2()) aim = Vec2::UP;
    handleThrowAnim(aim, false);
    dropCarry(carryable);
    Level->drops->networkThrowDrop(carryable->UID, aim * GADGET_THROW_IMPULSE - carryable->velocity());
}

// The UIDs of all loads that the Kolv takes in. The others stay with the jumper.
std::vector<int> Tarrow3::buildCarrierGroup() const {
    Kolv* kolv = Level->getKolv(teamId);
    std::vector<int> group;
    for (auto& each : carriedCarryables)
        if (each && !each->masksLayer(Const::LAYER_KOLV_EXTERNAL) &&
            (!kolv || kolv->getDropTarget(each->type)))
            group.push_back(each->UID);
    return group;
}

void Tarrow3::deployKunaiCarrier() {
    Vec2 aim = getAimDirection("aim2_snap").normalized();
    // If the player doesn't aim, the carrier blade flies ahead; without a rocket also upward, to get farther.
    if (aim == Vec2()) {
        bool isRocket = bool(Data->ofOr(playerId, ".tarrow3.rocketcarrier", false));
        aim = Vec2(looks.lastFacingRight ? 1 : -1, isRocket ? 0 : -1).normalized();
    }
    synchronizer->networkRpc(remote(this, &Tarrow3::networkThrowAnim, aim), true);
    remote(this, &Tarrow3::networkKunaiCarrier, buildCarrierGroup(), aim, globalPosition()).toHost();
    pickupType.clear();
}

void Tarrow3::networkKunaiCarrier(std::vector<int> uids, Vec2 aim, Vec2 start) {
    std::erase_if(uids, [this](int uid) { // the player's machine may still list loads that are gone
        Carryable* load = Level->drops->getDrop(uid);
        return !load || !load->isCarriedBy(this);
    });
    if (!uids.empty()) KunaiCarrier::launch(*this, uids, aim, start);
}

// Lets a carrier blade deliver the loads when the jumper enters the Kolv.
void Tarrow3::autoDeployCarrierOnKolvEntry() {
    if (!Network->isServer()) return;
    auto group = buildCarrierGroup();
    if (!group.empty()) KunaiCarrier::launch(*this, group, Vec2::UP, globalPosition());
}
