#include "content/effects/SlimeExplosionDebris.h"
#include "engine/render/Sprite.h"
#include "game/GameWorld.h"

REGISTER(SlimeExplosionDebris, c) { c.field("styleColor", &SlimeExplosionDebris::styleColor); }

namespace {
constexpr double LONGEST_LIFE = 2, MAY_SPLASH_BELOW = 1.5; // seconds left
constexpr double GROUND = -22;
constexpr int LAST_DRIP = 8; // frame
} // namespace

void SlimeExplosionDebris::onBuilt() {
    join("customStyle");
    drip = child<Sprite>("MonsterDripBig");
    groundLine = GROUND - Program::current->random.real(0, 4);
}
void SlimeExplosionDebris::onReady() {
    Style->init(this);
    lifetime = LONGEST_LIFE * Program::current->random.real(0.5, 1.2);
    lastPosition = position();
    setFrozenKind(Frozen::Still);
}
void SlimeExplosionDebris::updateStyleColor() { setTint(Style->mapColor(styleColor)); }

void SlimeExplosionDebris::physicsStep(double dt) {
    if (GameWorld->paused) return;
    if (position() != lastPosition) drip->setGlobalRotation((position() - lastPosition).angle());
    lastPosition = position();
    lifetime -= dt;
    drip->setFrame(clamp(roundHalfAway(LAST_DRIP * (1 - lifetime / LONGEST_LIFE)), 0, LAST_DRIP));
    if (lifetime <= 0 || (lifetime <= MAY_SPLASH_BELOW && position().y >= groundLine)) free();
}

void SlimeExplosionDebris::pauseChanged() {
    if (GameWorld->paused) keptVelocity = velocity(), keptSpin = spin();
    setFrozen(GameWorld->paused);
    if (!GameWorld->paused) setVelocity(keptVelocity), setSpin(keptSpin);
}
