// The short flash of a shot in front of the muzzle. Each grenade creates a new one; a gun reuses its own.
#pragma once
#include "engine/scene/Node2D.h"
#include "engine/scene/Tween.h"

class MuzzleFlash : public Node2D {
    NODE(MuzzleFlash, Node2D)
public:
    bool autoStartAndDelete = true;
    void reset(Vec2 position); // flashes at this position, each time in a slightly different size
    void onEnter() override;

private:
    void flash();
    double ownRotation = 0;
    Vec2 ownScale;
    Weak<Tween> running;
};
