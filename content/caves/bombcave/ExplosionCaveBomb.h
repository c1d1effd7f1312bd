// One of the four flames of a cave bomb. Only one of them plays the sound.
#pragma once
#include "engine/scene/Node2D.h"

class ExplosionCaveBomb : public Node2D {
    NODE(ExplosionCaveBomb, Node2D)
public:
    void playSound();
    void onBuilt() override;
    void onReady() override;

private:
    void finished(); // called when its picture ends, and its sound, if it plays one; the last call frees it
    int ends = 1;
};
