// An effect: a picture that falls to dust, pixel by pixel.
#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Node2D.h"

class Dissolve : public Node2D {
    NODE(Dissolve, Node2D)
public:
    // Chooses the picture: the texture contains `hframes` frames side by side, of which `frame` is shown.
    // Call this before the node enters the tree.
    void setTexture(const Shared<Texture>& texture, bool flipped, int hframes, int frame);
    void onReady() override;
};
