// The tormentor's beam from its lamp to the hull.
#pragma once
#include "engine/render/Sprite.h"

class TormentorBeam : public Sprite {
    NODE(TormentorBeam, Sprite)
public:
    Vec2 target; // position in the world
    void setBurning(bool on);
    void aim(Vec2 at, double dt); // moves the end of the beam quickly toward `at`
    void frame(double dt) override;
};
