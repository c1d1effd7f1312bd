// A line of a panel of settings: what it is about on the left, what changes it on the right. It is lit while
// that has the focus.
//   VsyncRow: { class: OptionRow, title: options.vsync, children: { ButtonVsync: { class: CheckBox } } }
#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/LineBox.h"

class OptionRow : public RowBox {
    NODE(OptionRow, RowBox)
public:
    std::string title;
    void onBuilt() override;
    void draw(Canvas& canvas) const override;
    static void hideWith(const Control* control); // the line that it stands in
};

// What a slider beside it says.
class OptionValue : public Label {
    NODE(OptionValue, Label)
public:
    void onBuilt() override;
};
