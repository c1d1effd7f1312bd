// Shows the picture of the light over the mine, as a haze in the air.
#pragma once
#include "engine/render/Sprite.h"

class MapLightsSprite : public Sprite {
    NODE(MapLightsSprite, Sprite)
public:
    bool debugMode = false; // true: shows the picture of the light without transparency, for developers
    void onReady() override;
};
