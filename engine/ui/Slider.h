// A number to drag, or to change with left and right, by whole steps from the lowest on.
//   Volume: { class: Slider, highest: 10, step: 1, value: 7 }
#pragma once
#include "engine/ui/Control.h"

class Slider : public Control {
    NODE(Slider, Control)
public:
    Slider();
    double lowest = 0, highest = 1, step = 0.1;

    double value() const { return now; }
    void setValue(double value); // tells of it if that is new
    void setValueSilently(double value) { now = fitting(value); }
    Signal<double> changed; // whoever changed it

    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;
    void onInput(InputEvent& event) override;

private:
    double fitting(double value) const;
    double now = 0;
    bool dragged = false;
};
