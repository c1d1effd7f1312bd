// Dims a player's picture while something in front of it wants attention.
#pragma once
#include "engine/ui/ColourRect.h"

class Tween;

class Overlay : public ColourRect {
    NODE(Overlay, ColourRect)
public:
    void showOverlay();
    void hideOverlay();
    void onReady() override { hide(); }

private:
    Tween& fadeTo(const Colour& goal); // from wherever it is
    Weak<Tween> fading;
};
