// The part of a player's view that shows the world: one of them holds all its nodes, the others borrow them.
#pragma once
#include "engine/render/View.h"

class ParallaxBG;
class ViewportContainer;

class WorldViewport : public View {
    NODE(WorldViewport, View)
public:
    static constexpr std::string_view PARALLAX_BACKGROUND_NAME = "ParallaxBackground";
    ViewportContainer* get_viewport_container() const;
    // In place of an older one.
    void add_parallax_background(ParallaxBG* background, const std::string& teamId);
};
