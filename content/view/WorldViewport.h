// The part of a player's view that shows the world. The first view contains all nodes of the world, and the
// others show them, too.
#pragma once
#include "engine/render/View.h"

class ParallaxBG;
class ViewportContainer;

class WorldViewport : public View {
    NODE(WorldViewport, View)
public:
    static constexpr std::string_view PARALLAX_BACKGROUND_NAME = "ParallaxBackground";
    ViewportContainer* getViewportContainer() const;
    // Sets the camera, which replaces an older one.
    void addParallaxBackground(ParallaxBG* background, const std::string& teamId);
};
