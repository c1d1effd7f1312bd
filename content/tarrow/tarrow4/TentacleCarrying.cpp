// The part of an arm that carries up to three things in a stack. The heaviest one hangs on the body and takes
// the others along. The peer that simulates them moves them.
#include "content/shared/CarryInfluence.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow4/Tentacle.h"
#include <algorithm>

namespace {
constexpr Vec2 CARRY_STACK_OFFSETS[] = {{0, 0}, {-3, -4}, {3, -4}};
constexpr Vec2 CARRY_OFFSET{6, -8}; // from the body; mirrored for an arm on its left
constexpr double CARRY_HOLD_MAX_DISTANCE = 85;
constexpr double CARRY_GRAB_SPEED = 600, GRAB_DISTANCE = 5;
constexpr double STRONGEST_PULL = 200;
} // namespace

Vec2 Tentacle::getCarryOffset(size_t slot) {
    return slot < std::size(CARRY_STACK_OFFSETS) ? CARRY_STACK_OFFSETS[slot] : Vec2();
}

void Tentacle::grabResource(Carryable* load) {
    for (auto& each : carriedResources)
        if (each) load->ignore(each), each->ignore(load);
    carriedResources.emplace_back(load);
    isGrabbing = true;
    if (grip == Grip::Travelling) grip = Grip::None; // a claw that already holds a surface keeps its hold
    load->dissolveCarryInfluence();
    load->addPhysicsOverride({.creator = tarrow, .linearDamp = 2, .angularDamp = 2, .gravityScale = 0});
}

void Tentacle::dropResource(Carryable* load) {
    std::erase_if(carriedResources, [=](auto& each) { return !each || each == load; });
    bool isStillStacked = std::ranges::any_of(load->carriedBy, [&](auto& other) {
        auto carrier = as<Tarrow>(other.get());
        return carrier && carrier != tarrow && carrier->techId == tarrow->techId;
    });
    if (isStillStacked) return;
    for (auto& each : carriedResources) load->ignore(each, false), each->ignore(load, false);
}

Carryable* Tentacle::heaviest() const {
    Carryable* found = nullptr;
    for (auto& each : carriedResources)
        if (!found || each->mass() >= found->mass()) found = each;
    return found;
}

void Tentacle::carry(double dt) {
    // The load is drawn in front of the Tarrow, to be visible.
    for (auto& each : carriedResources) each->setDrawOrder(tarrow->drawOrder() + 1);
    Carryable* newest = carriedResources.back();
    if (isGrabbing && claw.distanceTo(newest->globalPosition()) >= GRAB_DISTANCE) {
        moveClaw(claw.moveToward(newest->globalPosition(), CARRY_GRAB_SPEED * dt), dt);
        for (size_t i = 0; i + 1 < carriedResources.size(); ++i)
            if (Carryable* older = carriedResources[i]; older->isSimulatedHere()) {
                older->setGlobalPosition(claw + getCarryOffset(i));
                older->setVelocity({});
            }
        return;
    }
    isGrabbing = false;

    Vec2 way = tarrow->moveDirectionInput; // the loads hang on the opposite side of the body
    Vec2 place = body() + (way.length() > 0.1 ? way.normalized() * -10 : CARRY_OFFSET * Vec2(side, 1));
    for (size_t i = 0; i < carriedResources.size(); ++i) {
        Carryable* each = carriedResources[i];
        double strayed = each->globalPosition().distanceTo(place + getCarryOffset(i));
        // A load that is far away during a teleport or a ride in the cabin isn't lost: it comes along.
        bool isLost = strayed > CARRY_HOLD_MAX_DISTANCE && !tarrow->disabled && !tarrow->isInsideStation;
        if (isLost && tarrow->isPlayedHere()) return tarrow->dropCarry(each);
    }
    Carryable* anchor = heaviest();
    auto slotOf = [&](Carryable* load) {
        auto found = std::ranges::find(carriedResources, load, &Weak<Carryable>::get);
        return getCarryOffset(size_t(found - carriedResources.begin()));
    };
    if (anchor->isSimulatedHere()) pullAnchor(*anchor, place + slotOf(anchor));
    Vec2 bottom = anchor->globalPosition() - slotOf(anchor);
    for (auto& each : carriedResources)
        if (each != anchor && each->isSimulatedHere()) {
            each->setGlobalPosition(bottom + slotOf(each));
            each->setVelocity(anchor->velocity()); // clients only get positions of moving drops
        }
    moveClaw(anchor->globalPosition(), dt);
}

void Tentacle::pullAnchor(Carryable& anchor, Vec2 goal) const {
    Vec2 way = goal - anchor.globalPosition();
    double pull = 0.3 * way.length(), speed = tarrow->velocity().length();
    anchor.impulse((way.normalized() * (pull * pull)).limitLength(STRONGEST_PULL));
    // A seated body has no speed of its own: this would hold back a load that has to follow the cabin.
    if (tarrow->isInsideStation && way.length() > CARRY_HOLD_MAX_DISTANCE) return;
    anchor.impulse((tarrow->velocity() - anchor.velocity()) * (0.35 + 0.5 * std::min(speed / 300, 1.0)));
}
