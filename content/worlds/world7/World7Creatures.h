// What lives and drifts above the clouds. All of it comes back on the other side.
#pragma once
#include "engine/scene/Node2D.h"

class World7Creature : public Node2D {
    NODE(World7Creature, Node2D)
public:
    bool left_to_right = true;

protected:
    void move(double by);
};

// Glides at a speed of its own.
class World7SmallCreature : public World7Creature {
    NODE(World7SmallCreature, World7Creature)
public:
    double speed = 25;
    void physicsStep(double dt) override { move(speed * dt); }
};

// Its picture swims ahead with each beat; then the creature follows to where the picture has come.
class World7BigCreature : public World7Creature {
    NODE(World7BigCreature, World7Creature)
public:
    double offset = 25;
    void advance_position() { move(offset); }
    void onBuilt() override;
};

class World7Cloudmove : public Node2D {
    NODE(World7Cloudmove, Node2D)
public:
    double speed = -3;
    void frame(double dt) override;
};
