/*
 * Starts the splash animation when the node is ready, and frees the node when the sprite reports
 * its end.
 */
#include "content/gadgets/shield/Splash.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/style/Style.h"

REGISTER(Splash, c) {}

void Splash::onReady() {
    auto sprite = child<AnimatedSprite>("AnimatedSprite2D");
    sprite->finished.connect(this, &Splash::onAnimatedSpriteAnimationFinished);
    sprite->restart("splash");
    Style->init(this);
}
