// Shows each kind of Kolv with three main gadgets, to check that each gadget sits on the hull. F1 wears the
// shields down, F2 builds them up.
#pragma once
#include "engine/scene/Node2D.h"

class PrimaryGadgetsRenderPosition : public Node2D {
    NODE(PrimaryGadgetsRenderPosition, Node2D)
public:
    void onReady() override;
    void frame(double dt) override;
};
