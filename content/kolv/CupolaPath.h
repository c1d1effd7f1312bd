// The rail over a Kolv's surface, on which weapons and gadgets ride.
//   auto probe = path->createPathProbe(this);  // `probe->moveBy(0.1)` moves `this`
#pragma once
#include "engine/scene/Path.h"

class PathProbe;

class CupolaPath : public Path {
    NODE(CupolaPath, Path)
public:
    // With {0, 0} riders point away from the centre. A larger x makes them lean less to the side.
    Vec2 axisModulation{0.5, 0};
    PathProbe* createPathProbe(Node2D* actor); // starts in the middle of the path
    Vec2 getRotationCenter() const;            // relative to the path
};
