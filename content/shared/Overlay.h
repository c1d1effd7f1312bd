// Dims a player's picture while something in front of it wants attention.
#pragma once
#include "engine/ui/ColourRect.h"

class Overlay : public ColourRect {
    NODE(Overlay, ColourRect)
public:
    void showOverlay();
    void hideOverlay(); // to its end: who shows it meanwhile is not heard
    void onReady() override { hide(); }
};
