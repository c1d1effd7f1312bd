// The climber's hook on its chain, as everybody sees it: it flies out, holds, and comes back. Where it is,
// its player's peer says.
#pragma once
#include "engine/scene/Node2D.h"

class ChainRope;
class Particles;

class HookKunai : public Node2D {
    NODE(HookKunai, Node2D)
public:
    static constexpr std::string_view SCENE = "content/tarrow/tarrow3/HookKunai";

    Weak<Node2D> owner; // from where its chain comes
    void hold(Vec2 place, bool hasHit, double slack, double dt);
    void request_detach(); // it lets go, returns and ends

    void onReady() override;
    void physicsStep(double dt) override;
    void frame(double dt) override;

private:
    bool has_hit = false, isReturning = false;
    ChainRope* rope = nullptr;
    Particles* sparks = nullptr;
};
