// The marker of an input device, which a player moves until a Tarrow is chosen.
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
