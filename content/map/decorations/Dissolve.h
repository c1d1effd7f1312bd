// An effect: a picture that falls to dust, pixel by pixel.
#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Node2D.h"

class Dissolve : public Node2D {
    NODE(Dissolve, Node2D)
public:
    // Takes one of several frames side by side. Call this before the node enters the tree.
    void setTexture(const Shared<Texture>& texture, bool flipped, int hframes, int frame);
    void onReady() override;
};
