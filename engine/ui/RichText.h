// A label whose text has marks; those that it doesn't know are shown as they are written.
//   [img=32]content/icons/icon_iron[/img]   so many pixels high, else as high as a letter
//   [color=#ffaa5e]12[/color]
//   [wave amp=20 freq=6]none[/wave]         two pixels up and down
#pragma once
#include "engine/ui/Label.h"

class RichText : public Label {
    NODE(RichText, Label)
protected:
    std::vector<TextSpan> spans() const override;
};
