// One handler in a device's chain of them.
#pragma once
#include "engine/scene/Node.h"

class InputProcessor : public Node {
    NODE(InputProcessor, Node)
public:
    virtual void desintegrate() { free(); }
};
