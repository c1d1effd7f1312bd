// A piece of a cable between two holes in the rock, or its shadow.
#pragma once
#include "engine/render/Line.h"

class Tween;

class CableSegment : public Line {
    NODE(CableSegment, Line)
public:
    Shared<Material> matInactive, matActive; // shared by all pieces of a cable
    bool isShadow = false;
    // In pixels: length of this piece, and its distance from the switch.
    double cableTotalLength = 10, cableOffset = 0;

    void activate(bool withTween = false);
    void deactivate(bool withTween = false);
    void onReady() override;

private:
    void becomeShadow();
    void glow(double from, double to);
    Weak<Tween> tweened;
};
