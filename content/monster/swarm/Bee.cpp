#include "content/monster/swarm/Bee.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(Bee, c) {}

namespace {
constexpr double PACE = 0.002; // converts the length of `dir` to pixels a second
constexpr double STRONGEST = 50000, WANDERS = 10000;
} // namespace

void Bee::init() {
    neighborhood = child<Area>("Neighborhood");
    dice.setSeed(Program::current->random.whole());
    sprite->setSpeed(1.2 - dice.real(0, 0.2));
}
void Bee::subProcess(double dt) {
    if ((updateCooldown -= dt) <= 0) {
        updateCooldown += dice.real(0, 0.1);
        steer();
    }
    setPosition(position() + dir * dt * PACE);
}

void Bee::steer() {
    constexpr double NEAR = 20, TURNS_AT = 10, TURN = 50;
    Vec2 aside = swarmCenter ? position() - swarmCenter->position() : Vec2();
    auto others = neighbors();
    if (others.empty())
        dir = aside * -STRONGEST; // without neighbours it flies straight to the goal
    else {
        if (aside.length() > NEAR)
            for (auto axis : {&Vec2::x, &Vec2::y})
                if (std::abs(aside.*axis) > TURNS_AT && aside.*axis * (dir.*axis) > 0)
                    dir.*axis -= TURN * (aside.*axis);
        double x = dice.real(-WANDERS, WANDERS);
        dir = dir * 0.9 + Vec2(x, dice.real(-WANDERS, WANDERS)) + toward(others);
    }
    if (dir.length() > STRONGEST) dir = dir.normalized() * STRONGEST;
    sprite->setSpeed(0.5 + std::min(2.0, dir.length() / 25000));
    if (std::abs(dir.x) > 5000) setFlip(dir.x > 0);
}
std::vector<Area*> Bee::neighbors() const {
    auto all = neighborhood->areas();
    std::erase(all, this);
    return all;
}
// Away from bees that are too close, and toward the others, unless there are many.
Vec2 Bee::toward(const std::vector<Area*>& others) const {
    constexpr double CLOSE = 10;
    constexpr size_t COMPANY = 5;
    Vec2 push, pull;
    for (Area* other : others) {
        Vec2 way = other->globalPosition() - globalPosition();
        double gap = way.length() - CLOSE;
        gap < 0 ? push += way * (-2 * std::pow(gap, 4)) : pull += way * (gap * gap);
    }
    return others.size() < COMPANY ? push + pull / double(others.size()) : push;
}

void Bee::leave(double dt) {
    constexpr double RISE = 50, DRIFT = 0.1;
    setPosition(position() + Vec2(position().x * DRIFT, -RISE) * dt);
}
void Bee::animateDeath() {
    animation("die");
    removeFreeBlocker(); // it has no death sound to wait for
}
