/*
 * Plays its animation once and frees itself at the end; lightUp() takes any Node2D, so blasts of
 * other classes can use it too.
 */
#include "content/effects/explosions/ExplosionSprite.h"
#include "content/map/lights/MapLights.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(ExplosionSprite, c) {}

void ExplosionSprite::onReady() {
    // Connected before the animation starts, so that its end cannot be missed.
    finished.connect(this, &ExplosionSprite::free);
    restart("default");
    Style->init(this);
    lightUp(*this);
}

void ExplosionSprite::lightUp(Node2D& blast) {
    auto light = blast.child<Node2D>("LightNode");
    if (!light) return;
    // The light starts to fade after 0.1 seconds and is gone after 0.4.
    light->tween().to(light, "opacity", 0, 0.3).ease(Easing::Sine, Way::Out).delay(0.1);
    if (auto lights = MapLights::ofLevel()) lights->addSimpleLight(&blast, light);
}
