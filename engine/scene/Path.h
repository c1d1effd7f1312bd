// A path through the world, and a node that follows it.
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

// A child of a Path. It stands on the path, `progress` pixels from the start.
class PathFollower : public Node2D {
    NODE(PathFollower, Node2D)
public:
    bool turns = false; // turns with the direction of the path

    double progress() const { return distance; } // pixels from the start
    void setProgress(double pixels);
    double share() const; // progress as a share of the path's length, 0 to 1
    void setShare(double share);

private:
    double distance = 0;
};
