#include "content/effects/SlimeExplosionDebris.h"
#include "engine/render/Sprite.h"

REGISTER(SlimeExplosionDebris, c) { c.field("styleColor", &SlimeExplosionDebris::styleColor); }

namespace {
constexpr int LAST_DRIP = 8, LAST_SPLASH = 12; // last frames of the flying drop and of its splash
constexpr double SPLASH_TIME = 0.3;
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
        drip->setFrame(LAST_SPLASH - int(lifetime / SPLASH_TIME * (LAST_SPLASH - LAST_DRIP)));
    else {
        if (position() != lastPosition) drip->setGlobalRotation((position() - lastPosition).angle());
        drip->setFrame(clamp(roundHalfAway(LAST_DRIP * (1 - lifetime / LONGEST_LIFE)), 0, LAST_DRIP));
        if (position().y > lastPosition.y && position().y >= ground) splash();
        lastPosition = position();
    }
    if (lifetime <= 0) free();
}
void SlimeExplosionDebris::splash() {
    landed = true;
    lifetime = SPLASH_TIME;
    setPosition({position().x, ground});
    setFrozen(true);
    drip->setGlobalRotation(0);
}
