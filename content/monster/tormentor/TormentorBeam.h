// From the lamp to the hull: as long as it must be, and never still.
#pragma once
#include "engine/render/Sprite.h"

class TormentorBeam : public Sprite {
    NODE(TormentorBeam, Sprite)
public:
    Vec2 target; // in the world
    void setBurning(bool on);
    void aim(Vec2 at, double dt); // it follows quickly
    void frame(double dt) override;
};
