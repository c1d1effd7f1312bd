// A layer between the world and the interface of one player's view. It contains popups that belong to a
// place, and effects for the whole picture. It is visible only while one of them is.
#pragma once
#include "engine/render/Layer.h"

class ColourRect;
class Control;

class WorldCanvas : public Layer {
    NODE(WorldCanvas, Layer)
public:
    void addPopup(Node* popup);
    // Covers the view during a teleport. Its shader has the inputs strength, fade_value and speed.
    ColourRect* getTeleportScreenspaceEffect() const { return teleport; }

    void onBuilt() override;
    void frame(double) override { updateVisibility(); }

private:
    void updateVisibility();
    Control* mainControl = nullptr;
    ColourRect* teleport = nullptr;
};
