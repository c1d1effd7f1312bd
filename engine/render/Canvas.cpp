/*
 * Builds the simple shapes of a canvas from its two virtual drawing operations: pictures,
 * rectangles and frames end in `quad`, while lines, circles and polygons become lists of corners
 * and indices for `triangles`. Plain shapes pass the empty PLAIN as their texture. Nothing is kept
 * between calls.
 */
#include "engine/render/Canvas.h"
#include "engine/math/Triangles.h"

namespace {
const Shared<Texture> PLAIN;
}

void Canvas::picture(const Shared<Texture>& texture, const Rect& to, const Rect& from, const Colour& colour) {
    Vec2 size(texture ? texture->size() : Vec2i());
    // Turns pixels into shares of the texture: if it is 64 wide, x 16 and width 16 become 0.25 and
    // 0.25. The check prevents a division by zero.
    if (size.x > 0 && size.y > 0) quad(texture, to, {from.position / size, from.size / size}, colour);
}
void Canvas::picture(const Shared<Texture>& texture, Vec2 at, const Colour& colour) {
    if (texture) quad(texture, {at, Vec2(texture->size())}, {0, 0, 1, 1}, colour);
}

void Canvas::rect(const Rect& area, const Colour& colour) { quad(PLAIN, area, {0, 0, 1, 1}, colour); }

void Canvas::frame(const Rect& area, double width, const Colour& colour) {
    Vec2 a = area.position, b = area.end();
    // The side bars leave out the top and bottom bars, so that see-through corners aren't drawn
    // twice: height 10 and width 2 leave 6.
    double inner = area.size.y - 2 * width;
    rect({a.x, a.y, area.size.x, width}, colour);
    rect({a.x, b.y - width, area.size.x, width}, colour);
    rect({a.x, a.y + width, width, inner}, colour);
    rect({b.x - width, a.y + width, width, inner}, colour);
}

void Canvas::line(Vec2 from, Vec2 to, double width, const Colour& colour) {
    Vec2 side = (to - from).normalized().orthogonal() * (width / 2);
    const Corner corners[] = {{from + side, {}, colour},
                              {to + side, {}, colour},
                              {to - side, {}, colour},
                              {from - side, {}, colour}};
    const uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    triangles(PLAIN, corners, indices);
}

void Canvas::circle(Vec2 centre, double radius, const Colour& colour) {
    // Uses enough corners that the edge is at most a quarter of a screen pixel off.
    double shown = std::max(1.0, radius * sharpness());
    // A radius of 100 screen pixels gives 45 corners. As `shown` is at least 1, the argument of
    // acos is never below 0.75.
    int count = clamp(int(PI / std::acos(1 - 0.25 / shown)) + 1, 8, 256);
    std::vector<Vec2> points;
    for (int i = 0; i < count; ++i) points.push_back(centre + Vec2::fromAngle(TAU * i / count) * radius);
    polygon(points, colour);
}

void Canvas::polygon(std::span<const Vec2> points, const Colour& colour) {
    std::vector<Corner> corners;
    for (Vec2 point : points) corners.push_back({point, {}, colour});
    triangles(PLAIN, corners, triangulate(points));
}
