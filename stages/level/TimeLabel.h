// For developers: how long the level has stood, "3:7" after three minutes and seven seconds.
#pragma once
#include "engine/ui/Label.h"

class TimeLabel : public Label {
    NODE(TimeLabel, Label)
public:
    void frame(double dt) override;

private:
    int minutes = 0;
    double seconds = 0;
};
