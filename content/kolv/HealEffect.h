// Light that runs over a Kolv while it heals itself.
#pragma once
#include "engine/scene/Node2D.h"

class Tween;

class HealEffect : public Node2D {
    NODE(HealEffect, Node2D)
public:
    void start();
    void onReady() override { hide(); }

private:
    Weak<Tween> running;
};
