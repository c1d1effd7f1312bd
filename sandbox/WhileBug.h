// Twenty draws that never stray far from their middle.
#pragma once
#include "engine/scene/Node2D.h"

class WhileBug : public Node2D {
    NODE(WhileBug, Node2D)
public:
    void onReady() override;
};
