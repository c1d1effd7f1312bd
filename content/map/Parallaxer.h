// Layers that lie behind one another: the nearer ones move with the camera, the last one, the rock, stays.
// Only where one player looks at the world through one camera.
#pragma once
#include "engine/scene/Node2D.h"

class Parallaxer : public Node2D {
    NODE(Parallaxer, Node2D)
public:
    double start_offset = 0.6; // of the way from a layer to the camera, for the first one
    double scaling = 0.6;      // how much less the next one moves
    void disableParallax();    // in a picture that nobody flies through
    void onReady() override;
    void frame(double dt) override;

private:
    void eachLayer(auto place);
    Vec2 rest;
};
