// What shots at a Kolv are aimed at: the marks below it. Only the nearer half is hit.
#pragma once
#include "engine/scene/Node2D.h"

class Random;

class ProjectileTargets : public Node2D {
    NODE(ProjectileTargets, Node2D)
public:
    static ProjectileTargets* of(std::string_view teamId); // none while that team has no Kolv
    Vec2 getRandom(Vec2 from);
    Vec2 getStableRandom(Vec2 from, Random& generator); // the same for peers whose dice stand alike
    static Vec2 scattered(Vec2 aim, Random& generator, int most = 8); // so many pixels off, to each side
    std::vector<Vec2> positions; // in the world, as they were when it came into the tree
    void onEnter() override;
};
