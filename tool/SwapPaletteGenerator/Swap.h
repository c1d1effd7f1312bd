// Makes a strip for each palette in palette/in_palettes, which says what colour each grey becomes. A grey of
// palette/base.png becomes the colour at the same place of that palette.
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
