// A picture on the hull for a supplement that the team has: bolts, patches, sandbags, a spare heart. It
// appears once or several times along the Kolv's outline.
#pragma once
#include "engine/render/Copies.h"

class HullSign : public Copies {
    NODE(HullSign, Copies)
public:
    std::string property; // the team's property for the supplement; the pictures show while it is above 0
    int count = 1;        // number of pictures, evenly spread between `from` and `to`
    double from = 0.5, to = 0.5; // the part of the hull's outline that has the pictures, as shares
    double inset = 0; // pixels from the hull's edge inward; below 0: the pictures stand on the ground

    void onReady() override;

private:
    void showIf(double strength) { setVisible(strength > 0); }
};
