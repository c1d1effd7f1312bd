// A way through the world, and something that goes along it.
//   WalkLeft: { class: Path, curve: [[-800, 0], [-300, 0], [-60, -10]] }
#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Node2D.h"

// A curve in a scene file: points, or [point, handle in, handle out].
struct CurveShape : Curve {
    static CurveShape fromValue(const Value& value);
};

class Path : public Node2D {
    NODE(Path, Node2D)
public:
    Shared<CurveShape> curve{CurveShape()};
};

// A child of a path that stands at a distance from its start.
class PathFollower : public Node2D {
    NODE(PathFollower, Node2D)
public:
    bool turns = false; // with the path

    double progress() const { return distance; } // in pixels
    void setProgress(double pixels);
    double share() const; // of the whole way, 0 to 1
    void setShare(double share);

private:
    double distance = 0;
};
