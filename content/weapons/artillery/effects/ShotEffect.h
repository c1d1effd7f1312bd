// Fire and smoke of a shot. All parts start at once, look a little different each time, and end by
// themselves. The fields are set in the scene.
#pragma once
#include "engine/scene/Node2D.h"

class ShotEffect : public Node2D {
    NODE(ShotEffect, Node2D)
public:
    double turns = 0;            // largest random rotation to either side
    Vec2 sizes{1, 1};            // random scale between these two
    bool flips = false;          // mirrored half of the time
    bool endsWithSprite = false; // true: ends with its animation; false: with its timer
    void onReady() override;
};
