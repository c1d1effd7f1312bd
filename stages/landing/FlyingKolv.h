// The Kolv while it falls from the sky.
#pragma once
#include "engine/scene/Node2D.h"

class FlyingKolv : public Node2D {
    NODE(FlyingKolv, Node2D)
public:
    Signal<> finished;
    void chooseLook(); // takes the look of the Kolv that was chosen for the run
    void onReady() override { chooseLook(); }
};
