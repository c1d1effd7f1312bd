// Hints that slide into the lower part of their area and out of it again.
#pragma once
#include "engine/math/Easing.h"
#include "engine/ui/PanelBox.h"

class SlidingPanel : public PanelBox {
    NODE(SlidingPanel, PanelBox)
public:
    bool isIn = false;
    double heightAtEdge() const; // so much of the lower edge it takes; 0: it is out, or stands elsewhere
    void onEnter() override;

protected:
    Vec2 outerSize() const;          // of what it slides in
    virtual Vec2 shownPlace() const; // in its middle, on the lower edge
    Vec2 outside() const { return {shownPlace().x, outerSize().y}; } // below that
    // A new slide ends the one before, and what that would have done at its end.
    Tween& slideTo(Vec2 goal, double seconds, Way way, double delay = 0);

private:
    Weak<Tween> sliding;
};
