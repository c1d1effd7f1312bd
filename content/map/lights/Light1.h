// An old lamp in the mine. Its light is never quite steady, and now and then it almost goes out.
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
