// The line from one monster's card to the next, with the pause between them: an index into
// "monsters.timebetweenmonsters". The game ignores it and makes all pauses equal, see Wave.h.
#pragma once
#include "engine/ui/Control.h"

class Slider;
class WaveElement;

class ElementConnector : public Control {
    NODE(ElementConnector, Control)
public:
    static constexpr int USUAL_PAUSE = 2, NO_PAUSE = -1; // indices; NO_PAUSE: both monsters come at once

    Weak<WaveElement> from, to;
    int timeIndex = USUAL_PAUSE;
    Signal<int> timeIndexChanged; // sent when the player changes the pause
    void init(WaveElement* from, WaveElement* to, int timeIndex);

    void onBuilt() override;
    void draw(Canvas& canvas) const override;

private:
    void showTime();
    Vec2 start, end;
};
