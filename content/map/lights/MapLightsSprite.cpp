/*
 * In debug mode, makes the sprite fully opaque and draws it with its parent's material.
 */
#include "content/map/lights/MapLightsSprite.h"

REGISTER(MapLightsSprite, c) { c.field("debug_mode", &MapLightsSprite::debugMode); }

void MapLightsSprite::onReady() {
    if (!debugMode) return;
    setOpacity(1);
    setUsesParentMaterial(true);
}
