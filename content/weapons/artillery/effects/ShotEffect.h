// Fire and smoke that a shot leaves behind: all of it starts at once, a little different each time, and goes by itself.
// Its scene says how.
#pragma once
#include "engine/scene/Node2D.h"

class ShotEffect : public Node2D {
    NODE(ShotEffect, Node2D)
public:
    double turns = 0;            // at most, to either side
    Vec2 sizes{1, 1};            // between these two, by chance
    bool flips = false;          // in one case of two
    bool endsWithSprite = false; // else with its timer
    void onReady() override;
};
