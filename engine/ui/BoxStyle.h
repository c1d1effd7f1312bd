// The background of a control: a plain colour, or a picture whose middle is stretched, but not its corners.
//
//   # gui/buttons/slider_track.yaml; without such a file the picture of that name is cut into thirds
//   picture: gui/buttons/slider_track
//   corners: [8, 4]     # pixels of the picture that keep their size
//   padding: [24, 16]   # between the edge and what the control shows
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/ui/Sides.h"

class Canvas;
class Texture;

class BoxStyle {
public:
    static Shared<BoxStyle> load(std::string_view path);
    static Shared<BoxStyle> fromValue(const Value& value); // the path of a file, or its fields

    void draw(Canvas& canvas, const Rect& area) const;

    Shared<Texture> picture;
    Vec2 size; // for knobs and ticks, which aren't stretched; the picture's size unless set
    Sides corners, padding;
    Colour colour;     // colour of a plain box; multiplied with a picture
    double border = 0; // width in pixels, only for a plain box
    Colour borderColour = Colour::BLACK;
    Sides overhang; // pixels by which it is drawn beyond the control
};
