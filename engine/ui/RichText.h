// A label whose text has marks: "Costs [img=32]content/icons/icon_iron[/img] [color=#ffaa5e]12[/color]".
// Without a number a picture is as high as a letter. Marks that it doesn't know are shown as they are
// written.
#pragma once
#include "engine/ui/Label.h"

class RichText : public Label {
    NODE(RichText, Label)
protected:
    std::vector<TextSpan> spans() const override;
};
