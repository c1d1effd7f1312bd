// Shows the first four kinds of Kolv with each of three main gadgets, to check that the gadgets sit on the
// hull. F1 lowers the stage of the shields, F2 raises it.
#pragma once
#include "engine/scene/Node2D.h"

class PrimaryGadgetsRenderPosition : public Node2D {
    NODE(PrimaryGadgetsRenderPosition, Node2D)
public:
    void onReady() override;
    void frame(double dt) override;
};
