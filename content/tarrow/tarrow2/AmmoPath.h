// The loaded spheres, which circle around their Tarrow. The next sphere spins in while it loads.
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
        double place; // position on the ring, 0 to 1
    };
    void match(int count);
    void showReload(double dt);

    Tarrow2* tarrow = nullptr;
    AnimatedSprite *pattern = nullptr, *reloadSphere = nullptr;
    std::vector<Icon> icons; // in the order in which they were loaded
    Vec2 home;
    double currentRotation = 0; // of the ring, 0 to 1
    double reloadRotation = 0;  // radians
};
