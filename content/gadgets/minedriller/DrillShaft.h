// One head of the drilling rig, with the lattice that it pulls down behind itself.
#pragma once
#include "engine/scene/Node2D.h"

class TileToucher;

class DrillShaft : public Node2D {
    NODE(DrillShaft, Node2D)
public:
    TileToucher* head = nullptr;
    double length() const;     // length of the lattice in pixels
    void setMagnetic(bool on); // on: lumps that are let go beside the shaft hover there

    void onBuilt() override;
    void physicsStep(double dt) override;
};
