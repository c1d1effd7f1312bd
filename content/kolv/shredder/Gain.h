// "+1" and a picture of what has just come home: they rise from the intake and fade. What follows meanwhile
// is counted in, so ten pieces at once are one "+10".
#pragma once
#include "engine/render/Drawn.h"

class Gain : public Drawn {
    NODE(Gain, Drawn)
public:
    std::string type; // of ore
    void countOne();

    void frame(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    int count = 0;
    double age = 0, left = 0; // seconds
};
