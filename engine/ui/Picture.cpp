/*
 * Draws a texture centred in the control, at a fixed zoom or fitted to the area. Picture and zoom
 * decide contentSize, so their setters report a change.
 */
#include "engine/ui/Picture.h"
#include "engine/render/Canvas.h"

REGISTER(Picture, c) {
    c.field("picture", &Picture::picture, &Picture::setPicture)
        .field("zoom", &Picture::zoom, &Picture::setZoom)
        .field("keepsShape", &Picture::keepsShape)
        .field("mirrored", &Picture::mirrored)
        .field("colour", &Picture::colour);
}

void Picture::setPicture(const Shared<Texture>& picture) {
    shown = picture;
    contentChanged();
}
void Picture::setZoom(double zoom) {
    enlarged = zoom;
    contentChanged();
}

Vec2 Picture::contentSize(double) const { return shown ? Vec2(shown->size()) * enlarged : Vec2(); }

void Picture::draw(Canvas& canvas) const {
    Vec2 whole(shown ? shown->size() : Vec2i()), room = size(), drawn = whole * enlarged;
    if (whole.x <= 0 || whole.y <= 0) return;
    // A 16x32 picture in a room of 64x64 gets the factor min(4, 2) = 2 and is drawn 32x64.
    if (enlarged <= 0) drawn = keepsShape ? whole * std::min(room.x / whole.x, room.y / whole.y) : room;
    Rect to(((room - drawn) / 2).floor(), drawn);
    // The negative width starts from the right edge, so the mirrored picture covers the same
    // place.
    if (mirrored) to = {to.position + Vec2(drawn.x, 0), Vec2(-drawn.x, drawn.y)};
    canvas.picture(shown, to, {{}, whole}, colour);
}
