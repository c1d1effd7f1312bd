// Layers that lie behind one another: the first one, the farthest, moves most with the camera, and the last
// one stays. Only where one player looks at the world through one camera.
#pragma once
#include "engine/render/Drawn.h"

class Parallaxer : public Drawn {
    NODE(Parallaxer, Drawn)
public:
    Vec2 size;                 // what its layers cover at rest, from its corner
    double start_offset = 0.6; // of the way from its middle to the camera, for the first one
    double scaling = 0.6;      // how much less the next one moves
    void disableParallax();    // for pictures that no camera moves through
    std::optional<Rect> extent() const override { return Rect({}, size); }
    void onReady() override;
    void frame(double dt) override;

private:
    struct Layer {
        Weak<Node2D> node;
        Vec2 rest;
    };
    std::vector<Layer> layers; // those that move
};
