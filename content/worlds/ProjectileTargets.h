// The targets for shots at a Kolv: this node's children. A shot aims at one of the half that is nearer to it.
#pragma once
#include "engine/scene/Node2D.h"

class Random;

class ProjectileTargets : public Node2D {
    NODE(ProjectileTargets, Node2D)
public:
    static ProjectileTargets* of(std::string_view teamId); // none if the team has no Kolv
    Vec2 getRandom(Vec2 from);
    // Returns the same target on all peers whose `generator` is in the same state.
    Vec2 getStableRandom(Vec2 from, Random& generator);
    // `most`: largest random offset in pixels, in each direction
    static Vec2 scattered(Vec2 aim, Random& generator, int most = 8);
    std::vector<Vec2> positions; // positions in the world when it entered the tree
    void onEnter() override;
};
