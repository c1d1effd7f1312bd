// A button that stays down until it is pressed again. Of the toggles in one scene with the same `exclusive`
// name only one can be on, and pressing it again changes nothing.
//   Near: { class: Toggle, text: title.host.near, exclusive: kind, on: true }
#pragma once
#include "engine/ui/Button.h"

class Toggle : public Button {
    NODE(Toggle, Button)
public:
    bool isOn() const { return on; }
    void setOn(bool on); // sends `changed` if the value is new
    void setOnSilently(bool on) { this->on = on; }
    Signal<bool> changed; // sent after changes by the player and by setOn
    std::string exclusive;

protected:
    void act() override;
    bool isDown() const override { return on || Super::isDown(); }

private:
    bool on = false;
};

// A check box. The tick before its text has the looks "ticked" and "unticked".
class CheckBox : public Toggle {
    NODE(CheckBox, Toggle)
public:
    CheckBox() { setTextAlign(Align::Begin, Align::Centre); }
    void draw(Canvas& canvas) const override;

protected:
    bool isDown() const override { return Button::isDown(); }
    Vec2 contentSize(double width) const override;
    Sides padding() const override;
};
