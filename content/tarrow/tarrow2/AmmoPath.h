// The spheres that are ready circle about their Tarrow, and the next one comes spinning in.
#pragma once
#include "engine/scene/Node2D.h"
#include <vector>

class AnimatedSprite;
class Tarrow2;

class AmmoPath : public Node2D {
    NODE(AmmoPath, Node2D)
public:
    void onBuilt() override;
    void frame(double dt) override;

private:
    struct Icon {
        AnimatedSprite* sprite;
        double place; // on the ring, 0 to 1
    };
    void match(int count);
    void showReload(double dt);

    Tarrow2* tarrow = nullptr;
    AnimatedSprite *pattern = nullptr, *reloadSphere = nullptr;
    std::vector<Icon> icons; // the first to come first
    Vec2 home;
    double currentRotation = 0; // 0 to 1
    double reload_rotation = 0; // radians
};
