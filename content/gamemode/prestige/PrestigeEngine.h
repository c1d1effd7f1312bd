// A Kolv that has earned enough lights its engines: fire to both sides, smoke, and a farewell that is felt.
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
