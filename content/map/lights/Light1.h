// A lamp that somebody hung up in the mine: its light trembles, and now and then it fails for a moment.
#pragma once
#include "engine/render/Sprite.h"

class Timeline;

class Light1 : public Sprite {
    NODE(Light1, Sprite)
public:
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    struct Glow {
        Sprite* light;
        double base, energy, goal;
    };
    Glow side{}, back{};
    Timeline* clips = nullptr;
};
