#include "content/effects/explosions/ExplosionSprite.h"
#include "content/map/lights/MapLights.h"
#include "engine/scene/Tween.h"
#include "stages/level/Level.h"
#include "systems/style/Style.h"

REGISTER(ExplosionSprite, c) {}

void ExplosionSprite::onReady() {
    finished.connect(this, &ExplosionSprite::free);
    restart("default");
    Style->init(this);
    auto light = child<Node2D>("LightNode");
    if (!light) return;
    light->tween().to(light, "opacity", 0, 0.3).ease(Easing::Sine, Way::Out).delay(0.1);
    Node* map = Level->map;
    if (auto lights = map ? map->child<MapLights>("ViewportLights") : nullptr) lights->add_simple_light(this, light);
}
