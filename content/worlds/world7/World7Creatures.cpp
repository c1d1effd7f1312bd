#include "content/worlds/world7/World7Creatures.h"
#include "engine/core/ClassInfo.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(World7Creature, c) { c.field("left_to_right", &World7Creature::left_to_right); }
REGISTER(World7SmallCreature, c) { c.field("speed", &World7SmallCreature::speed); }
REGISTER(World7BigCreature, c) { c.field("offset", &World7BigCreature::offset); }
REGISTER(World7Cloudmove, c) { c.field("speed", &World7Cloudmove::speed); }

namespace {
constexpr double LEFT = -350, RIGHT = 800, STRIP = 1300; // x of both ends of the sky; width of the clouds
}

void World7Creature::move(double by) {
    double x = position().x + by;
    if (left_to_right && x >= RIGHT)
        x = LEFT;
    else if (!left_to_right && x <= LEFT)
        x = RIGHT;
    setPosition({x, position().y});
}

void World7BigCreature::onBuilt() {
    if (auto body = child<AnimatedSprite>()) body->looped.connect(this, &World7BigCreature::advance_position);
}

void World7Cloudmove::frame(double dt) {
    double x = position().x + speed * dt;
    setPosition({x < -STRIP ? x + STRIP : x, position().y});
}
