/*
 * Holds a lamp's settings and decides when its light must be drawn again or removed. Entering the
 * tree or switching the lamp on marks it as due, and switching it off or leaving the tree removes
 * the light by its name.
 */
#include "content/shared/LightLineOfSight.h"
#include "content/map/lights/MapLights.h"

REGISTER(LightLineOfSight, c) {
    c.field("light_name", &LightLineOfSight::lightName)
        .field("light_color", &LightLineOfSight::lightColor)
        .field("light_inner_color", &LightLineOfSight::lightInnerColor)
        .field("light_inner_enabled", &LightLineOfSight::lightInnerEnabled)
        .field("light_expansion", &LightLineOfSight::lightExpansion)
        .field("light_size", &LightLineOfSight::lightSize)
        .field("light_active", &LightLineOfSight::isLightActive, &LightLineOfSight::setLightActive)
        .field("light_flicker_speed", &LightLineOfSight::lightFlickerSpeed)
        .field("light_flicker_strength", &LightLineOfSight::lightFlickerStrength);
}

void LightLineOfSight::onEnter() {
    join("customStyle");
    join("LightLineOfSight");
    isDue = true;
}

void LightLineOfSight::onReady() {
    // Keeps the scene's colours, since `updateStyleColor` overwrites the other two. Mapping from
    // these each time avoids mapping a colour that is already mapped.
    sourceColour = lightColor;
    sourceInnerColour = lightInnerColor;
    Style->init(this);
    lightName += "_" + std::to_string(id());
    notifier = add(make<OnScreen>());
    // The watched square reaches past the rays: a size of 64 gives -96 to 96 on both axes.
    double around = 1.5 * lightSize;
    notifier->area = {{-around, -around}, {2 * around, 2 * around}};
}

void LightLineOfSight::setLightActive(bool on) {
    if (lightActive == on) return;
    lightActive = on;
    on ? void(isDue = true) : goOut();
}
void LightLineOfSight::goOut() {
    if (!isInTree()) return;
    if (auto lights = MapLights::ofLevel()) lights->removeLight(lightName);
}

void LightLineOfSight::updateStyleColor() {
    lightColor = Style->mapColor(sourceColour);
    lightInnerColor = Style->mapColor(sourceInnerColour);
}
