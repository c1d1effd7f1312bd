/*
 * Moves creatures sideways and wraps them around at the edges of the sky. Small ones move in each
 * physics step, big ones each time their picture signals a finished loop.
 */
#include "content/worlds/world7/World7Creatures.h"
#include "engine/core/ClassInfo.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(World7Creature, c) { c.field("left_to_right", &World7Creature::leftToRight); }
REGISTER(World7SmallCreature, c) { c.field("speed", &World7SmallCreature::speed); }
REGISTER(World7BigCreature, c) { c.field("offset", &World7BigCreature::offset); }
REGISTER(World7Cloudmove, c) { c.field("speed", &World7Cloudmove::speed); }

namespace {
constexpr double SKY_LEFT = -350, SKY_RIGHT = 800, CLOUD_STRIP_WIDTH = 1300;
}

void World7Creature::move(double by) {
    double x = position().x + by;
    if (leftToRight && x >= SKY_RIGHT)
        x = SKY_LEFT;
    else if (!leftToRight && x <= SKY_LEFT)
        x = SKY_RIGHT;
    setPosition({x, position().y});
}

void World7BigCreature::onBuilt() {
    if (auto body = child<AnimatedSprite>()) body->looped.connect(this, &World7BigCreature::advancePosition);
}

void World7Cloudmove::frame(double dt) {
    double x = position().x + speed * dt;
    // Adding the width, instead of setting a fixed place, keeps the overshoot, so the strip
    // doesn't jerk: -1300.05 becomes -0.05.
    setPosition({x < -CLOUD_STRIP_WIDTH ? x + CLOUD_STRIP_WIDTH : x, position().y});
}
