// A "+1" with a picture of the ore that has just been delivered. It rises from the intake and fades. More
// pieces of the same ore raise the number, so ten pieces at once give one "+10".
#pragma once
#include "engine/render/Drawn.h"

class Gain : public Drawn {
    NODE(Gain, Drawn)
public:
    std::string type; // type of ore
    void countOne();

    void frame(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    int count = 0;
    double age = 0, left = 0; // seconds
};
