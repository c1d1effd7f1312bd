// Joins all pictures of this folder on one sheet: all_levels.png, in the folder above the working folder.
#pragma once
#include "engine/render/Image.h"
#include "engine/scene/Node.h"

class Joiner : public Node {
    NODE(Joiner, Node)
public:
    static Image join(const std::vector<Image>& pictures); // seven rows of ten pictures
    void onReady() override;
};
