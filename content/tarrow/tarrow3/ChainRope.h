// A chain between two places: it sags, swings after, and runs straight where it is taut. What hangs on it is
// moved by somebody else; this is how it looks.
#pragma once
#include "engine/render/Line.h"

class ChainRope : public Line {
    NODE(ChainRope, Line)
public:
    // Both ends in the world, and how much of it lies between them. Where it was never laid it begins
    // straight.
    void lay(Vec2 from, Vec2 to, double length, double dt);
    double pull(double pixels); // winds it in from its far end; what is left of it
    Vec2 tip() const { return points.empty() ? Vec2() : points.back(); }
    double tipAngle() const; // away from its beginning
    void onReady() override;

private:
    static constexpr size_t PIECES = 24;
    std::vector<Vec2> before; // the same points a step earlier
};
