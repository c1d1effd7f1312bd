// The picture of an input device that flies about until its player has chosen a Tarrow.
#pragma once
#include "engine/scene/Node2D.h"

class MoveableDevice : public Node2D {
    NODE(MoveableDevice, Node2D)
public:
    void showDevice(int deviceId);
    void frame(double dt) override;

private:
    double time = 0;
};
