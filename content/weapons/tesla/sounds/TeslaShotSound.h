// Sounds of a strike. Each one frees itself when it has ended.
#pragma once
#include "engine/scene/Node2D.h"

class TeslaShotSound : public Node2D {
    NODE(TeslaShotSound, Node2D)
public:
    void play(int power, Vec2 shotPosition, bool quickshot = false);
};

class TeslaHitSound : public Node2D {
    NODE(TeslaHitSound, Node2D)
public:
    void onReady() override;
};
