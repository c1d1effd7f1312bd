/*
 * Moves a bee along a thrust, `dir`, that it renews at short random intervals. In each step
 * subProcess() counts down and lets steer() mix the way to the swarm's goal, chance and the forces
 * of the neighbours; the position then follows `dir`. init() has to come first, as it finds the
 * area that supplies the neighbours.
 */
#include "content/monster/swarm/Bee.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(Bee, c) {}

namespace {
constexpr double PACE = 0.002; // converts the length of `dir` into pixels a second
constexpr double MOST_THRUST = 50000, WANDERING_THRUST = 10000;
} // namespace

void Bee::init() {
    neighborhood = child<Area>("Neighborhood");
    dice.setSeed(Program::current->random.whole());
    sprite->setSpeed(1.2 - dice.real(0, 0.2));
}
void Bee::subProcess(double dt) {
    if ((updateCooldown -= dt) <= 0) {
        // Adding instead of assigning carries the overshot time into the next interval.
        updateCooldown += dice.real(0, 0.1);
        steer();
    }
    setPosition(position() + dir * dt * PACE);
}

void Bee::steer() {
    constexpr double NEAR_DISTANCE = 20, TURNING_DISTANCE = 10, TURNING_FACTOR = 50;
    // Both positions are relative to their parents, so the bee and the goal need the same one. If
    // the goal is gone, the bee acts as if it were there.
    Vec2 aside = swarmCenter ? position() - swarmCenter->position() : Vec2();
    auto others = neighbors();
    if (others.empty())
        dir = aside * -MOST_THRUST; // without neighbours it flies straight to the middle of the swarm
    else {
        // Brakes only an axis on which the bee is moving away from the goal. With aside.x = 30 and
        // dir.x = 4000, dir.x falls by 1500.
        if (aside.length() > NEAR_DISTANCE)
            for (auto axis : {&Vec2::x, &Vec2::y})
                if (std::abs(aside.*axis) > TURNING_DISTANCE && aside.*axis * (dir.*axis) > 0)
                    dir.*axis -= TURNING_FACTOR * (aside.*axis);
        double x = dice.real(-WANDERING_THRUST, WANDERING_THRUST);
        dir = dir * 0.9 + Vec2(x, dice.real(-WANDERING_THRUST, WANDERING_THRUST)) + toward(others);
    }
    if (dir.length() > MOST_THRUST) dir = dir.normalized() * MOST_THRUST;
    sprite->setSpeed(0.5 + std::min(2.0, dir.length() / 25000));
    // Below this thrust it keeps its facing, or it would flicker while hovering.
    if (std::abs(dir.x) > 5000) setFlip(dir.x > 0);
}
std::vector<Area*> Bee::neighbors() const {
    auto all = neighborhood->areas();
    // If the bee counted itself, steer() would never find it alone.
    std::erase(all, this);
    return all;
}
// The direction away from bees that are too close, and toward the others unless there are many.
Vec2 Bee::toward(const std::vector<Area*>& others) const {
    constexpr double LEAST_DISTANCE = 10;
    constexpr size_t MANY_NEIGHBOURS = 5;
    Vec2 push, pull;
    // At a distance of 8 the gap is -2 and the bee is pushed off with 32 times `way`; at 14 it is
    // pulled with 16 times `way`. Pushes add up, while pulls are averaged, so `others` must not be
    // empty.
    for (Area* other : others) {
        Vec2 way = other->globalPosition() - globalPosition();
        double gap = way.length() - LEAST_DISTANCE;
        gap < 0 ? push += way * (-2 * std::pow(gap, 4)) : pull += way * (gap * gap);
    }
    return others.size() < MANY_NEIGHBOURS ? push + pull / double(others.size()) : push;
}

void Bee::leave(double dt) {
    constexpr double RISING_SPEED = 50, DRIFT_PER_SECOND = 0.1;
    // The sideways part grows with x, so bees fan out from their parent's origin as they rise.
    setPosition(position() + Vec2(position().x * DRIFT_PER_SECOND, -RISING_SPEED) * dt);
}
void Bee::animateDeath() {
    animation("die");
    removeFreeBlocker(); // it has no death sound to wait for
}
