// Shows the light of the mine over it, as a haze in the air.
#pragma once
#include "engine/render/Sprite.h"

class MapLightsSprite : public Sprite {
    NODE(MapLightsSprite, Sprite)
public:
    bool debug_mode = false; // shows the picture itself
    void onReady() override;
};
