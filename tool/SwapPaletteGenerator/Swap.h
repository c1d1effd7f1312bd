// Makes a strip of colours for each palette in palette/in_palettes. The strip gives each grey, from black on
// the left to white on the right, a new colour: a grey of palette/base.png gets the colour that stands at the
// same place in the palette.
#pragma once
#include "engine/render/Image.h"
#include "tool/shared/Tool.h"

class Swap : public Tool {
    NODE(Swap, Tool)
public:
    static constexpr int sizeX = 80;
    static double grey(const Colour& colour) { return (double(colour.r) + colour.g + colour.b) / 3; }
    static std::vector<Colour> getColors(const Image& palette);
    static Image createPalette(const std::vector<Colour>& base, const std::vector<Colour>& colours);
    void onReady() override;
};
