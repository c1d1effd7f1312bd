/*
 * Sends single meteors across the view from the left while the shower's particles are emitting.
 * The shower's seeded generator sets both the pauses and, through `initialize`, each meteor's
 * path, so the order of draws matters. A meteor then moves and removes itself.
 */
#include "content/weather/meteor/MeteorShower.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "systems/style/Style.h"

REGISTER(MeteorShower, c) {}
REGISTER(Meteor, c) { c.field("can_explode", &Meteor::canExplode); }

namespace {
constexpr double START_X = -800, LAST_BURST_X = 480;
}

void MeteorShower::setSeed(uint32_t seed) {
    Super::setSeed(seed);
    dice.setSeed(seed);
}

void MeteorShower::frame(double dt) {
    Super::frame(dt);
    // Waits for the next meteor. A shower that is ending sends no more.
    if (!child<Particles>()->isEmitting() || (untilNext -= dt) > 0) return;
    untilNext = dice.real(0.5, 1.5);
    add(makeScene<Meteor>("content/weather/meteor/meteor"))->initialize(dice);
}

// A bursting meteor stands still and `frame` skips it, so the end of this animation is what
// removes it.
void Meteor::onBuilt() { child<AnimatedSprite>("Burst")->finished.connect(this, &Meteor::free); }

void Meteor::initialize(Random& dice) {
    Vec2 way = Vec2(1, 0.3).normalized().rotated(dice.real(-0.1, 0.1));
    // Scales speed and size alike, so that a smaller meteor is also slower and seems further away.
    double depth = dice.real(0.5, 1);
    velocity = way * dice.real(400, 600) * depth;
    setRotation(way.angle());
    setScale(Vec2::ONE * depth);
    setPosition({START_X, dice.real(-550, -200)});
    Style->init(this);
}

void Meteor::frame(double dt) {
    if (velocity == Vec2()) return; // the meteor is already bursting
    setPosition(position() + velocity * dt);
    bool isDown = position().y >= 0;
    if (isDown && canExplode && position().x < LAST_BURST_X) {
        velocity = {};
        child<Node2D>("Body")->hide();
        child<Particles>()->setEmitting(false);
        auto burst = child<AnimatedSprite>("Burst");
        burst->show();
        // With the unrotated slope of 0.3, a start at y = -550 is still at -22 when x reaches 960,
        // so it leaves by the side.
        burst->play("default");
    } else if (isDown || position().x > LAST_BURST_X * 2)
        free();
}
