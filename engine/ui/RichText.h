// A label with marks for pictures, colours and waves in its text. Unknown marks are shown as written.
//   [img=32]content/icons/icon_iron[/img]   32 pixels high; without a number as high as a letter
//   [color=#ffaa5e]12[/color]
//   [wave amp=20 freq=6]none[/wave]         letters move up and down
#pragma once
#include "engine/ui/Label.h"

class RichText : public Label {
    NODE(RichText, Label)
protected:
    std::vector<TextSpan> spans() const override;
};
