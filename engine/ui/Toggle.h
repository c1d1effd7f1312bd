// A button that stays down until it is pressed again. Of those below one scene's root that have the same
// `exclusive` name, one at a time is on.
//   Friends: { class: Toggle, text: ranks.friends, exclusive: ranks, on: true }
#pragma once
#include "engine/ui/Button.h"

class Toggle : public Button {
    NODE(Toggle, Button)
public:
    bool isOn() const { return on; }
    void setOn(bool on); // tells of it if that is new
    void setOnSilently(bool on) { this->on = on; }
    Signal<bool> changed; // whoever changed it
    std::string exclusive;

protected:
    void act() override;
    bool isDown() const override { return on || Super::isDown(); }

private:
    bool on = false;
};

// A toggle with a tick before its text: the looks "ticked" and "unticked".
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
