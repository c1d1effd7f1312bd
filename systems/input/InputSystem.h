// Leads what players press to whoever handles it.
#pragma once
#include "engine/scene/Service.h"

class InputSystemService : public Node {
    NODE(InputSystemService, Node)
public:
    void grabFocus(Node* control); // for a control that keys and pads reach from now on
    void shake(Vec2 /*at*/, double /*strength*/, double /*seconds*/, double /*period*/) {}
};

inline Service<InputSystemService> InputSystem;
