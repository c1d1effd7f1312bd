/*
 * Keeps an outline with its triangles and bounds, and draws the triangles with colours and a
 * texture. The triangles refer to points of the outline by index, so setPoints renews all three
 * together.
 */
#include "engine/render/Polygon.h"
#include "engine/math/Triangles.h"

REGISTER(Polygon, c) {
    c.field("points", &Polygon::points, &Polygon::setPoints)
        .field("colour", &Polygon::colour)
        .field("colours", &Polygon::colours)
        .field("texture", &Polygon::texture)
        .field("pins", &Polygon::pins);
}

void Polygon::setPoints(std::vector<Vec2> points) {
    outline = std::move(points);
    triangles = triangulate(outline);
    // Starts at the first point, so that the origin isn't drawn into the bounds.
    bounds = outline.empty() ? Rect() : Rect(outline[0], {});
    for (Vec2 point : outline) bounds = bounds.expanded(point);
}

void Polygon::draw(Canvas& canvas) const {
    if (triangles.empty()) return;
    Vec2 size(texture ? texture->size().max({1, 1}) : Vec2i(1, 1));
    std::vector<Canvas::Corner> corners;
    corners.reserve(outline.size());
    // A point without a pin is its own place in the picture, in pixels: (16, 8) on a picture of 32
    // by 32 gives (0.5, 0.25). Surplus pins and colours are ignored.
    for (size_t i = 0; i < outline.size(); ++i)
        corners.push_back({outline[i], (i < pins.size() ? pins[i] : outline[i]) / size,
                           i < colours.size() ? colour * colours[i] : colour});
    canvas.triangles(texture, corners, triangles);
}
