/*
 * Both effects apply their style, start to play as soon as they are ready, and free themselves
 * when they have finished.
 */
#include "content/weapons/sword/DustCloud.h"
#include "systems/style/Style.h"

REGISTER(DustCloud, c) { c.field("flip", &DustCloud::flip); }
REGISTER(ReflectionParticles, c) {}

void DustCloud::onReady() {
    Style->init(this);
    flipX = flip;
    finished.connect(this, [this] { free(); });
    restart("burst");
}
void ReflectionParticles::onReady() {
    Style->init(this);
    finished.connect(this, [this] { free(); });
    restart();
}
