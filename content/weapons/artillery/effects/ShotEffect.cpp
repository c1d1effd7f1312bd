/*
 * Varies rotation, scale and mirroring at random, then restarts the particles and animated sprites
 * among its direct children. It frees itself when a sprite finishes, if endsWithSprite is set, or
 * when a timer among its children runs out.
 */
#include "content/weapons/artillery/effects/ShotEffect.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Timer.h"
#include "systems/style/Style.h"

REGISTER(ShotEffect, c) {
    c.field("turns", &ShotEffect::turns)
        .field("sizes", &ShotEffect::sizes)
        .field("flips", &ShotEffect::flips)
        .field("endsWithSprite", &ShotEffect::endsWithSprite);
}

void ShotEffect::onReady() {
    Style->init(this);
    Random& dice = Program::current->random;
    setRotation(rotation() + dice.real(-turns, turns));
    setScale(scale() * dice.real(sizes.x, sizes.y));
    // Negating y mirrors the picture across its own x axis, so its direction along x stays.
    if (flips && dice.chance(0.5)) setScale(scale() * Vec2(1, -1));
    for (auto& each : children()) {
        if (auto particles = as<Particles>(each.get())) particles->restart();
        auto sprite = as<AnimatedSprite>(each.get());
        if (!sprite) continue;
        sprite->restart();
        if (endsWithSprite) sprite->finished.connect(this, &ShotEffect::free);
    }
    if (auto timer = child<Timer>()) timer->timeout.connect(this, &ShotEffect::free);
}
