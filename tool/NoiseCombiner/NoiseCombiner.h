// Both noises that draw the outline of mines, one over the other, as a picture to keep.
#pragma once
#include "engine/render/Image.h"
#include "tool/shared/Tool.h"

class NoiseCombiner : public Tool {
    NODE(NoiseCombiner, Tool)
public:
    static constexpr const char* OUT = "tool/NoiseCombiner/combined_noise.png";
    void combine(); // another piece of them

    void onBuilt() override;
    void onReady() override;

private:
    Image image;
};
