// What a supplement adds to the hull, for all to see as long as it works: bolts, patches, sandbags, a spare
// heart. Its picture stands once or several times along the Kolv's outline.
#pragma once
#include "engine/render/Copies.h"

class HullSign : public Copies {
    NODE(HullSign, Copies)
public:
    std::string property;        // of the team: it works while that is more than nothing
    int count = 1;               // evenly spread ...
    double from = 0.5, to = 0.5; // ... over this part of the way around the hull
    double inset = 0;            // pixels below its edge

    void onReady() override;

private:
    void showIf(double strength) { setVisible(strength > 0); }
};
