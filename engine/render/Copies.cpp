/*
 * Lays out the copies as one long list of corners and indices, so that many of them take a single
 * `triangles` call. The shape is the one given to setShape or, if that has no corners, a rectangle
 * around the middle. Each corner is moved by the copy's place and multiplied by its colour.
 */
#include "engine/render/Copies.h"

constexpr size_t MOST_CORNERS = 65536; // for each call of `triangles`, whose indices have 16 bits

REGISTER(Copies, c) { c.field("texture", &Copies::texture).field("size", &Copies::size); }

void Copies::setShape(std::vector<Canvas::Corner> corners, std::vector<uint16_t> indices) {
    shape = std::move(corners);
    triangles = std::move(indices);
}

void Copies::draw(Canvas& canvas) const {
    Vec2 half = (size == Vec2() && texture ? Vec2(texture->size()) : size) / 2;
    const Canvas::Corner rectangle[] = {{-half, {0, 0}, {}},
                                        {{half.x, -half.y}, {1, 0}, {}},
                                        {half, {1, 1}, {}},
                                        {{-half.x, half.y}, {0, 1}, {}}};
    const uint16_t halves[] = {0, 1, 2, 0, 2, 3};
    std::span<const Canvas::Corner> one = shape.empty() ? std::span(rectangle) : std::span(shape);
    std::span<const uint16_t> order = shape.empty() ? std::span(halves) : std::span(triangles);

    std::vector<Canvas::Corner> corners;
    std::vector<uint16_t> indices;
    corners.reserve(std::min(copies.size() * one.size(), MOST_CORNERS));
    indices.reserve(std::min(copies.size(), MOST_CORNERS / one.size()) * order.size());
    for (const Copy& copy : copies) {
        // A copy must fit in whole, since 16-bit indices end at 65535. Rectangles have 4 corners,
        // so 16384 copies go into one call.
        if (corners.size() + one.size() > MOST_CORNERS) {
            canvas.triangles(texture, corners, indices);
            corners.clear();
            indices.clear();
        }
        // Must run before the corners are added, as their number so far is the offset: the second
        // rectangle gets 4, 5, 6, 4, 6, 7.
        for (uint16_t index : order) indices.push_back(uint16_t(corners.size() + index));
        for (const Canvas::Corner& corner : one)
            corners.push_back({copy.place.toOuter(corner.position), corner.uv, corner.colour * copy.colour});
    }
    canvas.triangles(texture, corners, indices);
}
