// A row of a settings panel: a title on the left, the control for the setting on the right. It is highlighted
// while the control has the focus.
//   Vsync: { class: OptionRow, title: options.video.vsync, children: { ButtonVsync: { class: CheckBox } } }
#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/LineBox.h"

class OptionRow : public RowBox {
    NODE(OptionRow, RowBox)
public:
    std::string title;
    void onBuilt() override;
    void draw(Canvas& canvas) const override;
    static void hideWith(const Control* control); // hides the row of this control
};

// Shows the value of the slider beside it.
class OptionValue : public Label {
    NODE(OptionValue, Label)
public:
    void onBuilt() override;
};
