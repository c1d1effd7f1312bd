// The picture of a blast, without damage. It plays once, lights up its surroundings for a moment and ends.
//   auto flash = makeScene<Node2D>("content/effects/explosions/Explosion");
#pragma once
#include "engine/render/AnimatedSprite.h"

class ExplosionSprite : public AnimatedSprite {
    NODE(ExplosionSprite, AnimatedSprite)
public:
    void onReady() override;
    // Lights up the surroundings for a moment with the blast's child LightNode, if it has one.
    static void lightUp(Node2D& blast);
};
