// The ambient sounds of the place where the players of this machine are. A run of two teams has none. This
// node is part of Audio's scene.
#pragma once
#include "engine/scene/Node.h"

class Ambience : public Node {
    NODE(Ambience, Node)
public:
    void frame(double dt) override;
};
