// Base of panels that slide in from below and out again, such as the one that shows the keys of a seat.
#pragma once
#include "engine/math/Easing.h"
#include "engine/ui/PanelBox.h"

class SlidingPanel : public PanelBox {
    NODE(SlidingPanel, PanelBox)
public:
    bool isIn = false;
    double heightAtEdge() const; // pixels that it covers at the lower edge; 0: hidden or elsewhere
    void onEnter() override;

protected:
    Vec2 outerSize() const;                                          // size of the area that it slides in
    virtual Vec2 shownPlace() const;                                 // by default: middle of the lower edge
    Vec2 outside() const { return {shownPlace().x, outerSize().y}; } // hidden below the edge
    // Ends the present slide. Calls that wait for the end of that slide are skipped.
    Tween& slideTo(Vec2 goal, double seconds, Way way, double delay = 0);

private:
    Weak<Tween> sliding;
};
