// The fire before a muzzle, for a moment. A grenade leaves one behind; a gun keeps its own for all its shots.
#pragma once
#include "engine/scene/Node2D.h"
#include "engine/scene/Tween.h"

class MuzzleFlash : public Node2D {
    NODE(MuzzleFlash, Node2D)
public:
    bool auto_start_and_delete = true;
    void reset(Vec2 position); // flashes there, turned and as large as it was when it came into the tree
    void onEnter() override;

private:
    void flash();
    double ownRotation = 0;
    Vec2 ownScale;
    Weak<Tween> running;
};
