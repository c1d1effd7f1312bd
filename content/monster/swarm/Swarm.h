// Twenty bees that follow a goal.
//   swarm->move({0, -3});    // moves the goal
#pragma once
#include "engine/scene/Node2D.h"

class Swarm : public Node2D {
    NODE(Swarm, Node2D)
public:
    void spawn(int size);
    void move(Vec2 by);
    void onReady() override;
};
