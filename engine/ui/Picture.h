// Shows a picture or the picture of a view: in its own size, enlarged, or filling its area.
//   Icon: { class: Picture, picture: content/icons/icon_iron, zoom: 4 }
#pragma once
#include "engine/ui/Control.h"

class Picture : public Control {
    NODE(Picture, Control)
public:
    const Shared<Texture>& picture() const { return shown; }
    void setPicture(const Shared<Texture>& picture);
    double zoom() const { return enlarged; } // 0: fills its area
    void setZoom(double zoom);
    bool keepsShape = true; // keeps its proportions when it fills its area
    bool mirrored = false;
    Colour colour;

    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;

private:
    Shared<Texture> shown;
    double enlarged = 1;
};
