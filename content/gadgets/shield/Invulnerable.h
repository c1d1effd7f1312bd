// The glow of a Kolv that nothing can harm for a while.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Tween;

class Invulnerable : public Node2D {
    NODE(Invulnerable, Node2D)
public:
    void activate();
    void deactivate();
    void onReady() override;

private:
    void protect(double seconds);
    Weak<Tween> fading;
};
