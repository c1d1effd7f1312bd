// Places for the turrets of the fifth Kolv: one on each side for each slot.
#pragma once
#include "engine/scene/Node2D.h"

class WeaponMountingPoints : public Node2D {
    NODE(WeaponMountingPoints, Node2D)
public:
    Node2D* getMountingPoint(bool left, int slot) const {
        return child<Node2D>(std::to_string(slot) + (left ? "left" : "right"));
    }
};
