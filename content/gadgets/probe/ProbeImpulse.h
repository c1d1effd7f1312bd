// A thin ring that runs through the rock. Hidden things that it passes get a marker, and with the right
// upgrades it reveals tiles for good.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Owned.h"

class Line;

class ProbeImpulse : public Node2D, public Owned {
    NODE(ProbeImpulse, Node2D)
public:
    void start(Vec2 from); // called once the ring is placed in the mine
    void physicsStep(double dt) override;

private:
    void pass(Vec2i cell, double delay);
    void drawRing(Line& ring, double radius, double opacity) const;

    double time = 0, duration = 0, reach = 0; // seconds; reach: the final radius in pixels
    std::vector<std::pair<double, Vec2i>> reveals;
};
