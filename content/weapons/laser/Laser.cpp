/*
 * Treats its child sprites as layers of the beam: setEndpoint stretches their texture region to
 * the beam's length, and frame() scrolls them so that the light seems to flow. LaserWeapon calls
 * start, then moves the end and the hit effect while it fires, and calls stop, which ends the hit
 * effect too.
 */
#include "content/weapons/laser/Laser.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "systems/audio/Sound.h"

REGISTER(Laser, c) { c.field("endpoint", &Laser::endpoint, &Laser::setEndpoint); }

namespace {
constexpr double FLOW_SPEED = 260; // speed of the light along the beam, in pixels a second
}

void Laser::onBuilt() {
    hitEffect = child<AnimatedSprite>("HitEffect");
    hitParticles = child<Particles>("HitParticles");
}
Sound* Laser::sound(std::string_view name) const { return child<Sound>(name); }

void Laser::setEndpoint(Vec2 endpoint) {
    end = endpoint;
    // Just the length of the vector counts here; the beam's direction comes from the rotation of
    // the node.
    for (auto& each : children())
        if (auto beam = as<Sprite>(each.get())) beam->regionSize.x = float(end.length());
}
void Laser::frame(double dt) {
    for (auto& each : children())
        if (auto beam = as<Sprite>(each.get())) beam->scroll.x -= float(FLOW_SPEED * dt);
}

void Laser::showSprites(bool shown) {
    for (auto& each : children())
        if (auto sprite = as<AnySprite>(each.get())) sprite->setVisible(shown);
}

void Laser::start() {
    showSprites(true);
    if (auto burst = child<AnimatedSprite>("Burst")) burst->restart("kapow");
    sound("FireSound")->startIfNotPlaying();
    sound("FireSoundInit")->startSound();
}
void Laser::stop() {
    showSprites(false);
    for (auto name : {"FireSound", "FireSoundInit"}) sound(name)->stop();
    sound("FireSoundStop")->startSound();
    stopHitEffect();
}

void Laser::startHitEffect(bool bumps) {
    hitEffect->setPosition(end);
    hitParticles->setPosition(end);
    // The sparks follow the end of the beam with each call, but the sounds start only when the
    // effect begins.
    if (hitParticles->isEmitting()) return;
    hitParticles->setEmitting(true);
    hitEffect->show();
    sound("FireMonsterHit")->startSound();
    if (bumps) sound("FireMonsterBump")->startSound();
}
void Laser::stopHitEffect() {
    hitParticles->setEmitting(false);
    hitEffect->hide();
    sound("FireMonsterHit")->stop();
}
