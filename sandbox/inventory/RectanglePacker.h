// Things of many sizes in a strip, as an inventory might hold them: the height whose packing keeps closest to
// the upper left corner, or any other to compare it with.
#pragma once
#include "tool/shared/Tool.h"

class RectanglePacker : public Tool {
    NODE(RectanglePacker, Tool)
public:
    using Rects = std::vector<Recti>;
    Rects rects; // their order is that in which they look for a place
    void makeRects();

    // Column by column at the first free place; whether there was one.
    static bool placeRect(Recti rect, Rects& placedRects, int allowedHeight, int allowedWidth = 200);
    static int64_t getWeight(const Rects& rects);
    struct Packing {
        Rects rects;
        int height = 0;
    };
    Packing pack(int height) const; // those that found a place
    Packing best();                 // from now on the largest come first

    void onBuilt() override;
    void onReady() override;

private:
    void renderBackground(const Rects& rects);
    void renderRects(const Rects& rects, int height);
    std::vector<Colour> colours;
};
