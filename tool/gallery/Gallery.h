// One of each kind of thing that can be drawn, in one picture: ./look tool/gallery/Gallery --at 2
// The scene is an example for each kind, and shows whether a change to the renderer broke one.
#pragma once
#include "engine/scene/Node2D.h"

class Copies;
class Line;
class Particles;
class Polygon;
class TilePicture;

class Gallery : public Node2D {
    NODE(Gallery, Node2D)
public:
    void onBuilt() override;
    void frame(double dt) override;

private:
    void layRocks(TilePicture& rocks);
    void sowGrass(Copies& grass);
    void crumble(Particles& dust);
    void hangRope(Line& rope);
    void shine(Polygon& light);

    double time = 0;
};
