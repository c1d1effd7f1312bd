// A piece of a cable between two holes in the rock, or the shadow that it throws.
#pragma once
#include "engine/render/Line.h"

class Tween;

class CableSegment : public Line {
    NODE(CableSegment, Line)
public:
    Shared<Material> matInactive, matActive; // all pieces of a cable share them
    bool isShadow = false;
    double cableTotalLength = 10, cableOffset = 0; // in pixels: of this piece, and from the switch to it

    void activate(bool with_tween = false);
    void deactivate(bool with_tween = false);
    void onReady() override;

private:
    void becomeShadow();
    void glow(double from, double to);
    Weak<Tween> tweened;
};
