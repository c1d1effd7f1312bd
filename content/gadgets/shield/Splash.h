// Sparks where something hits the shield. They end by themselves.
#pragma once
#include "engine/scene/Node2D.h"

class Splash : public Node2D {
    NODE(Splash, Node2D)
public:
    void onReady() override;

private:
    void onAnimatedSpriteAnimationFinished() { free(); }
};
