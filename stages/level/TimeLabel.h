// For developers: shows the time since the level began: "3:7" after 3 minutes and 7 seconds.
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
