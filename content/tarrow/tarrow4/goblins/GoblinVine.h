// A rope with leaves that hangs out of a hole. It grows into open cells below, and is pulled in when the hole
// closes.
#pragma once
#include "engine/scene/Node2D.h"

class Sprite;

class GoblinVine : public Node2D {
    NODE(GoblinVine, Node2D)
public:
    double currentHeight = 0; // pixels
    void extendTo(int cells); // does nothing if it is that long already
    void growTo(double height);
    void onBuilt() override;
    void frame(double dt) override;

private:
    double targetHeight = 0;
    Sprite* rope = nullptr;
};
