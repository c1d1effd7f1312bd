// The engines of a Kolv that takes off at the end of a prestige run: fire and smoke on both sides.
#pragma once
#include "engine/scene/Node2D.h"

class PrestigeEngine : public Node2D {
    NODE(PrestigeEngine, Node2D)
public:
    void onReady() override;

private:
    void explode();
    int explosions = 0;
};
