// Packs things of many sizes into a strip, as an inventory might. The button finds the height that keeps them
// closest to the upper left corner; the slider tries any other.
#pragma once
#include "tool/shared/Tool.h"

class RectanglePacker : public Tool {
    NODE(RectanglePacker, Tool)
public:
    using Rects = std::vector<Recti>;
    Rects rects; // placed in this order
    void makeRects();

    // Tries the places column by column and takes the first free one. Returns false if there is none.
    static bool placeRect(Recti rect, Rects& placedRects, int allowedHeight, int allowedWidth = 200);
    static int64_t getWeight(const Rects& rects);
    struct Packing {
        Rects rects;
        int height = 0;
    };
    Packing pack(int height) const; // leaves out rectangles that find no place
    Packing best();                 // also sorts `rects`, the largest first

    void onBuilt() override;
    void onReady() override;

private:
    void renderBackground(const Rects& rects);
    void renderRects(const Rects& rects, int height);
    std::vector<Colour> colours;
};
