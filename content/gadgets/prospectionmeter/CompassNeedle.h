// A needle that turns slowly to a given direction, as if it lay in oil.
#pragma once
#include "engine/ui/Picture.h"

class CompassNeedle : public Picture {
    NODE(CompassNeedle, Picture)
public:
    double goalDir = 0;
    void frame(double dt) override;
};
