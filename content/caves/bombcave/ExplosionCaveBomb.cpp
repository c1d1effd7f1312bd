/*
 * Shows one flame and frees it when all that it plays has ended: ends counts the picture from the
 * start and the sound once playSound is called.
 */
#include "content/caves/bombcave/ExplosionCaveBomb.h"
#include "content/effects/explosions/ExplosionSprite.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(ExplosionCaveBomb, c) {}

void ExplosionCaveBomb::onBuilt() {
    child<AnimatedSprite>()->finished.connect(this, &ExplosionCaveBomb::finished);
    child<Sound>()->finished.connect(this, &ExplosionCaveBomb::finished);
}
void ExplosionCaveBomb::onReady() {
    Style->init(this);
    ExplosionSprite::lightUp(*this);
}

void ExplosionCaveBomb::playSound() {
    ++ends;
    child<Sound>()->startSound();
    InputSystem->shake(200, 0.5, 8, globalPosition());
}
void ExplosionCaveBomb::finished() {
    if (--ends == 0) return free();
    // With sound, the first end lowers ends from 2 to 1 and hides the picture; the second one
    // frees the node.
    child<AnimatedSprite>()->hide();
}
