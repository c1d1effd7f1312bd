/*
 * Shapes one lamp's two light patches and makes the whole effect flicker through a chain of scale
 * tweens, each of which starts the next when it ends.
 */
#include "content/map/lighteffect/LightEffect.h"
#include "engine/scene/Program.h"
#include "engine/scene/Timeline.h"
#include "engine/scene/Tween.h"

REGISTER(LightEffect, c) {}

static constexpr double BLINK_SECONDS = 0.08;

void LightEffect::onBuilt() {
    outer = child<LightPatch>("RayLightPolygon");
    inner = child<LightPatch>("InnerLight");
}
void LightEffect::onReady() { child<Timeline>()->speed = Program::current->random.real(0.95, 1.1); }

void LightEffect::updatePolygon(std::vector<Vec2> polygon, double reach, bool innerEnabled) {
    inner->setVisible(innerEnabled);
    if (innerEnabled) inner->setShape(polygon, reach);
    outer->setShape(std::move(polygon), reach);
}

void LightEffect::setFlickerStrength(double newStrength, double newRadius, double newSpeed) {
    radius = newRadius; // counts from the next flicker on
    // `MapLights::place` passes these values again at each update, and a restart for unchanged
    // ones would cut the running tween short.
    if (newStrength == strength && newSpeed == speed) return;
    strength = newStrength, speed = newSpeed;
    flicker();
}
void LightEffect::flicker() {
    if (running) running->kill();
    // With strength 2 and radius 100 the scale lies between 1.02 and 1.04.
    double grown = 1 + Program::current->random.real(strength, 2 * strength) / radius;
    running =
        &tween().to(this, "scale", Vec2(grown, grown), BLINK_SECONDS * speed).call([this] { flicker(); });
}
