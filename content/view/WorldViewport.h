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
    // Adds the backdrop for a team's world. It replaces the one that was added before.
    void addParallaxBackground(ParallaxBG* background, const std::string& teamId);
};
