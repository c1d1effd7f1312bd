// A ring that swallows ore, relics and finds and sends them home. It ignores everything else.
#pragma once
#include "content/caves/Cave.h"
#include "content/drop/DropTarget.h"

class AnimatedSprite;
class Area;

class PortalCave : public Cave, public DropTarget {
    NODE(PortalCave, Cave)
public:
    double cooldown = 0; // seconds until the ring takes the next drop

    Vec2 dropTarget() const override;
    void arrived(Drop* drop) override;
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    void playTeleportAnimation();
    Area* area = nullptr;
    AnimatedSprite* ring = nullptr;
};
