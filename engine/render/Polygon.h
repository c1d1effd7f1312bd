// A filled shape: light on the rock, liquids, shards. Its points may change each frame.
#pragma once
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"

class Polygon : public Drawn {
    NODE(Polygon, Drawn)
public:
    const std::vector<Vec2>& points() const { return outline; }
    void setPoints(std::vector<Vec2> points); // the shape may not cross itself

    Colour colour;
    std::vector<Colour> colours; // one for each point, multiplied with `colour`

    // The texture starts at the node's position and repeats. With `pins`, each point shows the given place of
    // the texture instead.
    Shared<Texture> texture;
    std::vector<Vec2> pins; // one for each point, in pixels of the texture

    std::optional<Rect> extent() const override { return bounds; }
    void draw(Canvas& canvas) const override;

private:
    std::vector<Vec2> outline;
    std::vector<uint16_t> triangles;
    Rect bounds;
};
