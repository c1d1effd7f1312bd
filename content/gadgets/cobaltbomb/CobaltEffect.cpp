/*
 * Plays a light's animation from its start, turned at random if asked, and frees the node when it
 * finishes.
 */
#include "content/gadgets/cobaltbomb/CobaltEffect.h"
#include "systems/style/Style.h"

REGISTER(CobaltEffect, c) { c.field("turned", &CobaltEffect::turned); }

void CobaltEffect::onReady() {
    if (turned) setRotation(Program::current->random.real(0, 2 * PI));
    finished.connect(this, [this] { free(); });
    restart();
    Style->init(this);
}
