// A blast for the eye alone: it plays once, lights up what is around it for a moment and goes.
//   auto flash = makeScene<Node2D>("content/effects/explosions/Explosion");
#pragma once
#include "engine/render/AnimatedSprite.h"

class ExplosionSprite : public AnimatedSprite {
    NODE(ExplosionSprite, AnimatedSprite)
public:
    void onReady() override;
    // For a moment, with the blast's child LightNode, if it has one.
    static void lightUp(Node2D& blast);
};
