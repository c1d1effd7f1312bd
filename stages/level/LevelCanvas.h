// The layer over all views of a level: menus for all players, the panel at the end, small labels.
#pragma once
#include "engine/render/Layer.h"

class Control;

class LevelCanvas : public Layer {
    NODE(LevelCanvas, Layer)
public:
    double scaling = 1;
    void onBuilt() override;
    void onReady() override;
    void addPopup(Node* popup);

private:
    void fitArea();
    void showNotice();
    Control *areaLimiter = nullptr, *sizeProbe = nullptr;
};
