// The way from one card to the next, and the pause on it: an index into "monsters.timebetweenmonsters".
#pragma once
#include "engine/ui/Control.h"

class Slider;
class WaveElement;

class ElementConnector : public Control {
    NODE(ElementConnector, Control)
public:
    static constexpr int USUAL = 2, TOGETHER = -1; // together: both come at once

    Weak<WaveElement> from, to;
    int timeIndex = USUAL;
    Signal<int> timeIndexChanged; // by the player
    void init(WaveElement* from, WaveElement* to, int timeIndex);

    void onBuilt() override;
    void draw(Canvas& canvas) const override;

private:
    void showTime();
    Vec2 start, end;
};
