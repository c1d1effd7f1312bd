// A layer between the world and the interface of one player's view. It contains popups that belong to a
// place, and effects for the whole picture. It is visible only while one of them is.
#pragma once
#include "engine/render/Layer.h"

class ColourRect;
class Control;

class WorldCanvas : public Layer {
    NODE(WorldCanvas, Layer)
public:
    void add_popup(Node* popup);
    ColourRect* get_teleport_screenspace_effect() const {
        return teleport;
    } // inputs: strength, fade_value, speed

    void onBuilt() override;
    void frame(double) override { updateVisibility(); }

private:
    void updateVisibility();
    Control* mainControl = nullptr;
    ColourRect* teleport = nullptr;
};
