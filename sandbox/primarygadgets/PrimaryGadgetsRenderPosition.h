// Each kind of Kolv with three main gadgets: does every gadget sit on its hull? F1 wears the shields down, F2
// builds them up.
#pragma once
#include "engine/scene/Node2D.h"

class PrimaryGadgetsRenderPosition : public Node2D {
    NODE(PrimaryGadgetsRenderPosition, Node2D)
public:
    void onReady() override;
    void frame(double dt) override;
};
