// Layers at different distances, for a parallax effect. The first and farthest one moves most with the
// camera, and the last one stays. In games of several players no layer moves.
#pragma once
#include "engine/render/Drawn.h"

class Parallaxer : public Drawn {
    NODE(Parallaxer, Drawn)
public:
    Vec2 size; // of all layers together; they are in place while the camera is over their middle
    double startOffset = 0.6; // how far the first layer follows the camera, as a share
    double scaling = 0.6;     // the smaller, the less each layer moves than the one before it
    void disableParallax();   // for pictures without a moving camera
    std::optional<Rect> extent() const override { return Rect({}, size); }
    void onReady() override;
    void frame(double dt) override;

private:
    struct Layer {
        Weak<Node2D> node;
        Vec2 rest;
    };
    std::vector<Layer> layers; // those that move: all but the last
};
