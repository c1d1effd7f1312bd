// A thin ring that runs through the rock. What it passes answers, and with the right upgrades comes to light.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Owned.h"

class Line;

class ProbeImpulse : public Node2D, public Owned {
    NODE(ProbeImpulse, Node2D)
public:
    void start(Vec2 from); // once it stands in the mine
    void physicsStep(double dt) override;

private:
    void pass(Vec2i cell, double delay);
    void drawRing(Line& ring, double radius, double opacity) const;

    double time = 0, duration = 0, reach = 0; // seconds, and pixels at its end
    std::vector<std::pair<double, Vec2i>> reveals;
};
