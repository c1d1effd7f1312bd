// Darkens a player's view while something in front of it is more important.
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
    Tween& fadeTo(const Colour& goal); // starts from the present colour
    Weak<Tween> fading;
};
