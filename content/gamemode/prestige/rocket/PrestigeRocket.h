// A small rocket that carries a lump of ore away.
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
    std::vector<Weak<Node>> drops; // fly with the rocket

private:
    AnimatedSprite* sprite = nullptr;
};

// A lump that follows its rocket, slowly when near and very fast from afar.
class PrestigeRocketDrop : public Node2D {
    NODE(PrestigeRocketDrop, Node2D)
public:
    Weak<Node2D> target;
    double offsetY = 0;
    void frame(double dt) override;
};
