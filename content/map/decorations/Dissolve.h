// A picture that falls to dust, each of its pixels a grain.
#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Node2D.h"

class Dissolve : public Node2D {
    NODE(Dissolve, Node2D)
public:
    // One of so many frames side by side; before it comes into the tree.
    void set_texture(const Shared<Texture>& texture, bool flipped, int hframes, int frame);
    void onReady() override;
};
