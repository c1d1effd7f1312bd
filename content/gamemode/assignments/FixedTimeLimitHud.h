// Shows the time left in an assignment as a fuse that burns down.
#pragma once
#include "content/hud/HudElement.h"

class FixedTimeLimitHud : public HudElement {
    NODE(FixedTimeLimitHud, HudElement)
public:
    static constexpr double secondsPerPixel = 18;
    void init() override;
    void frame(double dt) override;
    void draw(Canvas& canvas) const override;

private:
    double limit() const;           // seconds
    double length = 0, burning = 0; // length of the whole fuse, and of what is left of it, in pixels
};
