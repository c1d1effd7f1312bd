#include "content/effects/explosions/ExplosionSprite.h"
#include "content/map/light/SimpleLights.h"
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
    auto lights = Level->map ? as<SimpleLights>(Level->map->child("Lights")) : nullptr;
    if (lights) later([this, lights = Weak<Node>(Level->map->child("Lights")), light] {
        if (auto layer = as<SimpleLights>(lights)) layer->add_simple_light(this, light);
    });
}
