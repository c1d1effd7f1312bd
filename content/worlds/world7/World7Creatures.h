// The creatures and drifting clouds of the seventh land, whose meadows lie above the clouds. Those that leave
// on one side come back on the other one.
#pragma once
#include "engine/scene/Node2D.h"

class World7Creature : public Node2D {
    NODE(World7Creature, Node2D)
public:
    bool leftToRight = true;

protected:
    void move(double by);
};

// Something that drifts at a constant speed.
class World7SmallCreature : public World7Creature {
    NODE(World7SmallCreature, World7Creature)
public:
    double speed = 25;
    void physicsStep(double dt) override { move(speed * dt); }
};

// A creature whose picture moves forward with each stroke. After that the node itself moves to that position.
class World7BigCreature : public World7Creature {
    NODE(World7BigCreature, World7Creature)
public:
    double offset = 25;
    void advancePosition() { move(offset); }
    void onBuilt() override;
};

class World7Cloudmove : public Node2D {
    NODE(World7Cloudmove, Node2D)
public:
    double speed = -3;
    void frame(double dt) override;
};
