// A ring that swallows ore and finds and lets them out at home. All else it leaves alone.
#pragma once
#include "content/caves/Cave.h"
#include "content/drop/DropTarget.h"

class AnimatedSprite;
class Area;

class PortalCave : public Cave, public DropTarget {
    NODE(PortalCave, Cave)
public:
    double cooldown = 0; // seconds until it takes the next one

    Vec2 dropTarget() const override;
    void arrived(Drop* drop) override;
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void playTeleportAnimation();
    Area* area = nullptr;
    AnimatedSprite* ring = nullptr;
};
