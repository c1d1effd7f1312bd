// The Kolv as it is seen far from any mine: falling from the sky, or taking off.
#pragma once
#include "engine/scene/Node2D.h"

class FlyingKolv : public Node2D {
    NODE(FlyingKolv, Node2D)
public:
    Signal<> finished;
    void chooseLook(); // that of the run's Kolv
    void onReady() override { chooseLook(); }
};
