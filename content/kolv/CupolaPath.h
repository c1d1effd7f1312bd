// The rail over a Kolv's surface, on which weapons and gadgets ride.
//   auto probe = path->createPathProbe(this);  // carries `this`; probe->moveBy(0.1)
#pragma once
#include "engine/scene/Path.h"

class PathProbe;

class CupolaPath : public Path {
    NODE(CupolaPath, Path)
public:
    Vec2 axisModulation{0.5, 0};               // how much less a rider turns than it would about the centre
    PathProbe* createPathProbe(Node2D* actor); // in the middle of the path
    Vec2 getRotationCenter() const;            // in the path's own frame
};
