// Shows the two noises that shape the outline of mines, laid over one another, and can save the picture.
#pragma once
#include "engine/render/Image.h"
#include "tool/shared/Tool.h"

class NoiseCombiner : public Tool {
    NODE(NoiseCombiner, Tool)
public:
    static constexpr const char* OUT = "tool/NoiseCombiner/combined_noise.png";
    void combine(); // draws the noises with new random seeds each time

    void onBuilt() override;
    void onReady() override;

private:
    Image image;
};
