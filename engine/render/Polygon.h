// A filled shape whose points code sets anew as often as it likes: light on the rock, liquids, shards.
#pragma once
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"

class Polygon : public Drawn {
    NODE(Polygon, Drawn)
public:
    const std::vector<Vec2>& points() const { return outline; }
    void setPoints(std::vector<Vec2> points); // of any shape that doesn't cross itself

    Colour colour;
    std::vector<Colour> colours; // one a point, times the colour

    // The picture lies under the shape, corner on corner with its frame, and repeats; or each point is
    // pinned to a place on it.
    Shared<Texture> texture;
    std::vector<Vec2> pins; // in pixels of the picture

    std::optional<Rect> extent() const override { return bounds; }
    void draw(Canvas& canvas) const override;

private:
    std::vector<Vec2> outline;
    std::vector<uint16_t> triangles;
    Rect bounds;
};
