#include "content/shared/LightLineOfSight.h"
#include "content/map/lights/MapLights.h"

REGISTER(LightLineOfSight, c) {
    c.field("light_name", &LightLineOfSight::light_name)
        .field("light_color", &LightLineOfSight::light_color)
        .field("light_inner_color", &LightLineOfSight::light_inner_color)
        .field("light_inner_enabled", &LightLineOfSight::light_inner_enabled)
        .field("light_expansion", &LightLineOfSight::light_expansion)
        .field("light_size", &LightLineOfSight::light_size)
        .field("light_active", &LightLineOfSight::isLightActive, &LightLineOfSight::setLightActive)
        .field("light_flicker_speed", &LightLineOfSight::light_flicker_speed)
        .field("light_flicker_strength", &LightLineOfSight::light_flicker_strength);
}

void LightLineOfSight::onEnter() {
    join("customStyle");
    join("LightLineOfSight");
    isDue = true;
}

void LightLineOfSight::onReady() {
    sourceColour = light_color;
    sourceInnerColour = light_inner_color;
    Style->init(this);
    light_name += "_" + std::to_string(id());
    notifier = add(make<OnScreen>());
    double around = 1.5 * light_size;
    notifier->area = {{-around, -around}, {2 * around, 2 * around}};
}

void LightLineOfSight::setLightActive(bool on) {
    if (light_active == on) return;
    light_active = on;
    on ? void(isDue = true) : goOut();
}
void LightLineOfSight::goOut() {
    if (!isInTree()) return;
    if (auto lights = MapLights::ofLevel()) lights->remove_light(light_name);
}

void LightLineOfSight::updateStyleColor() {
    light_color = Style->mapColor(sourceColour);
    light_inner_color = Style->mapColor(sourceInnerColour);
}
