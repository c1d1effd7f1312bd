// The ambient sounds of the place where the players of this machine are. With two Kolvs on one screen there
// are none. It is part of Audio's scene.
#pragma once
#include "engine/scene/Node.h"

class Ambience : public Node {
    NODE(Ambience, Node)
public:
    void frame(double dt) override;
};
