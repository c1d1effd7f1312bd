#include "content/map/lights/MapLightsSprite.h"

REGISTER(MapLightsSprite, c) { c.field("debug_mode", &MapLightsSprite::debug_mode); }

void MapLightsSprite::onReady() {
    if (!debug_mode) return;
    setOpacity(1);
    setUsesParentMaterial(true);
}
