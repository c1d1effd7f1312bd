// What lies over all views of a level: menus that concern everybody, the panel at its end.
#pragma once
#include "engine/render/Layer.h"

class Control;

class LevelCanvas : public Layer {
    NODE(LevelCanvas, Layer)
public:
    void onBuilt() override;
    void onReady() override;
    void add_popup(Node* popup);

private:
    Control* areaLimiter = nullptr;
};
