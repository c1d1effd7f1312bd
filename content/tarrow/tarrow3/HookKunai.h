// The picture of the jumper's hook and its chain. It flies out, holds, and comes back. The player's peer
// decides where it is.
#pragma once
#include "engine/scene/Node2D.h"

class ChainRope;
class Particles;

class HookKunai : public Node2D {
    NODE(HookKunai, Node2D)
public:
    static constexpr std::string_view SCENE = "content/tarrow/tarrow3/HookKunai";

    Weak<Node2D> owner; // where the chain begins
    // Moves the hook; called in each step. `hits`: it sticks there. `slack`: how many pixels longer the chain
    // is than the straight way.
    void hold(Vec2 place, bool hits, double slack, double dt);
    void requestDetach(); // lets go, returns to the jumper and removes itself

    void onReady() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    bool hasHit = false, isReturning = false;
    ChainRope* rope = nullptr;
    Particles* sparks = nullptr;
};
