/*
 * Guides a bolt to its monster and deals the damage on contact. Each physics step moves it along
 * `way` and then bends `way` towards the target, more sharply the longer it flies. It ends through
 * touch() or when the target or the time is gone; both lead to deactivate(), which clears `flying`
 * so that a bolt hits only once.
 */
#include "content/gadgets/droneyard/BattleDroneLaser.h"
#include "content/monster/Monster.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(BattleDroneLaser, c) {}

namespace {
constexpr double MOST_FLIGHT_SECONDS = 3, FREE_DELAY_SECONDS = 1;
constexpr double STEERING_GROWTH = 60, MOST_STEERING = 20;
constexpr double STUN = 1;
} // namespace

void BattleDroneLaser::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    trail = child<Particles>("Trail");
    areaEntered.connect(this, &BattleDroneLaser::touch);
}
void BattleDroneLaser::onReady() {
    goal = position();
    Style->init(this);
}

void BattleDroneLaser::physicsStep(double dt) {
    if (!flying) return;
    lifetime += dt;
    if (!target || target->dead || lifetime >= MOST_FLIGHT_SECONDS) return deactivate("none");
    goal = target->getCenter();
    // The last step is cut short to avoid overshooting: with 4 pixels to go, a step of 7 becomes
    // 4.
    setPosition(position() + way * std::min(speed * dt, position().distanceTo(goal)));
    // Reaches its maximum after a third of a second. The weak start makes the bolt leave in a
    // curve.
    steering = std::min(steering + STEERING_GROWTH * dt, MOST_STEERING);
    way = way.lerp(position().directionTo(goal), std::min(1.0, steering * dt)).normalized();
    setRotation(way.angle());
    // Falls from 1 to 0.2 over the longest flight; after 1.5 seconds it is 0.6.
    trail->share = remap(lifetime, 0, MOST_FLIGHT_SECONDS, 1, 0.2);
    sprite->setScale(Vec2::ONE * trail->share);
}

void BattleDroneLaser::touch(Area* area) {
    auto monster = target ? foeOf(target->teamId, area) : nullptr;
    if (!flying || !monster) return;
    // All peers show the impact, but only the host deals damage.
    if (Network->isServer()) monster->hit("droneyardbattlegrid", damage, STUN);
    sprite->setScale(Vec2::ONE);
    child<Sound>("ImpactSound")->startSound();
    deactivate("hit");
}
void BattleDroneLaser::deactivate(std::string_view animation) {
    flying = false;
    setDetects(false);
    trail->setEmitting(false);
    sprite->play(animation);
    // Leaves time for the animation, the sound and the rest of the trail.
    after(FREE_DELAY_SECONDS, [this] { free(); });
}
