// A short flash of lightning from one place to another.
#pragma once
#include "engine/render/Line.h"

class Tween;

class TeslaArc : public Line {
    NODE(TeslaArc, Line)
public:
    Vec2 target; // in the world
    void forceCreateArc(); // from where it stands, at once
    void strike(Vec2 from, Vec2 to);

private:
    Weak<Tween> fading;
};
