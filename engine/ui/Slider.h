// A slider for a number. The pointer drags it, left and right move it by `step`.
//   Volume: { class: Slider, highest: 10, step: 1, value: 7 }
#pragma once
#include "engine/ui/Control.h"

class Slider : public Control {
    NODE(Slider, Control)
public:
    Slider();
    double lowest = 0, highest = 1, step = 0.1;

    double value() const { return now; }
    void setValue(double value); // sends `changed` if the value is new
    void setValueSilently(double value) { now = fitting(value); }
    Signal<double> changed; // sent after changes by the player and by setValue

    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;
    void onInput(InputEvent& event) override;

private:
    double fitting(double value) const;
    double now = 0;
    bool dragged = false;
};
