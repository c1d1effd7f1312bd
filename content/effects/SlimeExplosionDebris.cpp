/*
 * Runs a drop through two states. In flight it turns its picture along its path and ages through
 * the drip frames; splash() then pins it to the ground and sets `lifetime` anew, so that the same
 * countdown drives the splash frames. A drop that never reaches its ground ends in the air when
 * `lifetime` runs out.
 */
#include "content/effects/SlimeExplosionDebris.h"
#include "engine/render/Sprite.h"

REGISTER(SlimeExplosionDebris, c) { c.field("styleColor", &SlimeExplosionDebris::styleColor); }

namespace {
constexpr int LAST_DRIP_FRAME = 8, LAST_SPLASH_FRAME = 12;
constexpr double SPLASH_SECONDS = 0.3;
} // namespace

void SlimeExplosionDebris::onBuilt() {
    join("customStyle");
    drip = child<Sprite>("MonsterDripBig");
}
void SlimeExplosionDebris::onReady() {
    Style->init(this);
    lastPosition = position();
    setFrozenKind(Frozen::Still);
}
void SlimeExplosionDebris::updateStyleColor() { setTint(Style->mapColor(styleColor)); }

void SlimeExplosionDebris::physicsStep(double dt) {
    lifetime -= dt;
    if (landed)
        drip->setFrame(LAST_SPLASH_FRAME -
                       int(lifetime / SPLASH_SECONDS * (LAST_SPLASH_FRAME - LAST_DRIP_FRAME)));
    else {
        if (position() != lastPosition) drip->setGlobalRotation((position() - lastPosition).angle());
        // A burst may stretch `lifetime` to 2.4 seconds, above the longest life of 2; that would
        // give frame -2 here, hence the clamp.
        drip->setFrame(clamp(roundHalfAway(LAST_DRIP_FRAME * (1 - lifetime / LONGEST_LIFE_SECONDS)), 0,
                             LAST_DRIP_FRAME));
        // A drop can start below its ground, so it must also be falling to splash.
        if (position().y > lastPosition.y && position().y >= ground) splash();
        lastPosition = position();
    }
    if (lifetime <= 0) free();
}
void SlimeExplosionDebris::splash() {
    landed = true;
    lifetime = SPLASH_SECONDS;
    setPosition({position().x, ground});
    setFrozen(true);
    drip->setGlobalRotation(0);
}
