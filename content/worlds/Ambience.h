// What players of this machine hear of the place where they are. Two Kolvs on one screen have none.
// It stands in the scene of Audio.
#pragma once
#include "engine/scene/Node.h"

class Ambience : public Node {
    NODE(Ambience, Node)
public:
    void frame(double dt) override;
};
