// Draws one shape many times, such as grass or rain. Each copy has a place and a colour, which may also carry
// four plain numbers to a shader.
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
    Vec2 size; // size of the copied rectangle, whose middle is the place; zero: the picture's size
    // Copies another shape instead of the rectangle: corners, and three indices for each triangle.
    void setShape(std::vector<Canvas::Corner> corners, std::vector<uint16_t> indices);

    void draw(Canvas& canvas) const override;

private:
    std::vector<Canvas::Corner> shape;
    std::vector<uint16_t> triangles;
};
