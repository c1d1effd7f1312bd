// One of the four flames of a cave bomb. Of them all one bangs.
#pragma once
#include "engine/scene/Node2D.h"

class ExplosionCaveBomb : public Node2D {
    NODE(ExplosionCaveBomb, Node2D)
public:
    void playSound();
    void onBuilt() override;
    void onReady() override;

private:
    void finished(); // of its two ends, picture and sound, the last one frees it
    int ends = 1;
};
