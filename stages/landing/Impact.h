// Plays the landing of the Kolv in the level, in a cloud of dust, before the players get control.
#pragma once
#include "engine/scene/Node2D.h"

class AnimatedSprite;
class Kolv;

class Impact : public Node2D {
    NODE(Impact, Node2D)
public:
    Weak<Kolv> kolv;           // must be set before this node enters the tree
    Signal<> revealed, landed; // revealed: the level appears behind the dust; landed: the players get control
    void onReady() override;
    void frame(double dt) override;

private:
    void impact();
    void reveal();
    void allowEnd();
    void showAll(bool visible);

    bool canEnd = false;
    double countdown = 8; // seconds until the cameras zoom in, unless a player moves before
    AnimatedSprite* crash = nullptr;
};
