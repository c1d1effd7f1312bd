// The picture of a chain between two places. It sags and swings, and is straight when it is taut. It doesn't
// move the things that hang on it.
#pragma once
#include "engine/render/Line.h"

class ChainRope : public Line {
    NODE(ChainRope, Line)
public:
    // Lays the chain between two places in the world, with the given length. When it is new, it is straight.
    void lay(Vec2 from, Vec2 to, double length, double dt);
    double pull(double pixels); // shortens the chain from its far end; returns its new length
    Vec2 tip() const { return points.empty() ? Vec2() : points.back(); }
    double tipAngle() const; // direction of the far end
    void onReady() override;

private:
    static constexpr size_t PIECES = 24;
    std::vector<Vec2> before; // positions of the points one step earlier
};
