// A small rocket with a lump of ore.
#pragma once
#include "engine/scene/Node2D.h"

class AnimatedSprite;

class PrestigeRocket : public Node2D {
    NODE(PrestigeRocket, Node2D)
public:
    static constexpr double ROCKET_FLY_TIME = 5.5;
    void setCargo(const std::string& resource);
    void launch();
    void onBuilt() override;
    void onLeave() override;
    std::vector<Weak<Node>> drops; // go with it

private:
    AnimatedSprite* sprite = nullptr;
};

// Drifts after something, slowly when near and very fast from afar.
class PrestigeRocketDrop : public Node2D {
    NODE(PrestigeRocketDrop, Node2D)
public:
    Weak<Node2D> target;
    double offsetY = 0;
    void frame(double dt) override;
};
