// Fetches from the disk what the coming level is made of, a scene with each frame while the Kolv still falls:
// otherwise the picture would halt when all of it is put up at once.
#pragma once
#include "engine/scene/Task.h"

class Supplies : public Node {
    NODE(Supplies, Node)
public:
    void onReady() override { fetch(); }

private:
    Task fetch();
};
