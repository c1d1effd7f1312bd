// What lies behind a control: a picture whose corners stay while its middle stretches, or a plain colour.
//
//   # gui/panels/panel_inside.yaml; without such a file the picture of that name is cut into thirds
//   picture: gui/panels/panel_inside
//   corners: 32         # pixels of the picture that keep their size
//   padding: [24, 16]   # between the edge and what the control shows
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/ui/Sides.h"

class Canvas;
class Texture;

class BoxStyle {
public:
    static Shared<BoxStyle> load(std::string_view path);
    static Shared<BoxStyle> fromValue(const Value& value); // a path, or the fields themselves

    void draw(Canvas& canvas, const Rect& area) const;

    Shared<Texture> picture;
    Vec2 size; // of what is never stretched, a knob or a tick: its picture's
    Sides corners, padding;
    Colour colour;     // of a plain box, or multiplied with the picture
    double border = 0; // of a plain box
    Colour borderColour = Colour::BLACK;
    Sides overhang; // drawn that far beyond the control
};
