// The touchdown: the Kolv comes down where it will stand, in a cloud of dust, and the players take over.
#pragma once
#include "engine/scene/Node2D.h"

class AnimatedSprite;
class Kolv;

class Impact : public Node2D {
    NODE(Impact, Node2D)
public:
    Weak<Kolv> kolv;           // set before it enters the tree
    Signal<> revealed, landed; // all is seen again; the players may act
    void onReady() override;
    void frame(double dt) override;

private:
    void impact();
    void reveal();
    void allowEnd();
    void showAll(bool visible);

    bool canEnd = false;
    double countdown = 8; // seconds until it goes by itself
    AnimatedSprite* crash = nullptr;
};
