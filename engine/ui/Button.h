// A button. Its looks are "normal", "hover", "pressed" and "disabled"; "focus" is drawn over them.
//   Quit: { class: Button, text: title.quit, icon: gui/icons/icon_close }
#pragma once
#include "engine/ui/Label.h"

class Button : public Label {
    NODE(Button, Label)
public:
    Button();
    Signal<> pressed; // sent for each click, ui_accept or press(); a held key doesn't repeat it
    void press();

    bool isDisabled() const { return disabled; }
    void setDisabled(bool disabled) { this->disabled = disabled; }
    const Shared<Texture>& icon() const { return picture; } // shown before the text
    void setIcon(const Shared<Texture>& icon);
    double iconScale() const { return enlarged; }
    void setIconScale(double scale);
    bool looksPressed = false; // true: always drawn as pressed

    void draw(Canvas& canvas) const override;

protected:
    virtual void act() { pressed(); }
    virtual bool isDown() const { return looksPressed || (pointerDown && isHovered()); }
    void onInput(InputEvent& event) override;
    std::vector<TextSpan> spans() const override;
    Sides padding() const override;
    Colour textTint() const override { return disabled ? look("disabledText").colour() : Colour(); }

private:
    Shared<Texture> picture;
    double enlarged = 1;
    bool disabled = false, pointerDown = false;
};
