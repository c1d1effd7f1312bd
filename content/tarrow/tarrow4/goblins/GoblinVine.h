// A rope with leaves that hangs out of a hole. It grows into open cells below, and is pulled in when the hole
// closes.
#pragma once
#include "engine/scene/Node2D.h"

class Sprite;

class GoblinVine : public Node2D {
    NODE(GoblinVine, Node2D)
public:
    double current_height = 0; // pixels
    void extend_to(int cells); // it never gets shorter
    void grow_to(double height);
    void onBuilt() override;
    void frame(double dt) override;

private:
    double target_height = 0;
    Sprite* rope = nullptr;
};
