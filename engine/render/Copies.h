// One shape many times over: marks in a mask, blades of grass, rain. Each copy has a place and a colour,
// which for a shader may as well be four numbers.
//   cracks->copies.push_back({Transform(hit), {power, size, 0, 0}});
#pragma once
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"

class Copies : public Drawn {
    NODE(Copies, Drawn)
public:
    struct Copy {
        Transform place;
        Colour colour;
    };
    std::vector<Copy> copies;

    Shared<Texture> texture;
    Vec2 size; // of the rectangle that is copied, about its middle; none: that of the picture
    // Another shape in its stead: corners, and three indices for each triangle.
    void setShape(std::vector<Canvas::Corner> corners, std::vector<uint16_t> indices);

    void draw(Canvas& canvas) const override;

private:
    std::vector<Canvas::Corner> shape;
    std::vector<uint16_t> triangles;
};
