// A line through points, for ropes, beams, trails and aims. Change its points at any time.
//   auto rope = add(make<Line>());
//   rope->points = {position(), load->position()};
#pragma once
#include "engine/math/Gradient.h"
#include "engine/math/ValueCurve.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"

class Line : public Drawn {
    NODE(Line, Drawn)
public:
    enum class Joint : uint8_t { Sharp, Bevel, Round };
    enum class Cap : uint8_t { None, Square, Round };
    enum class Fill : uint8_t { Stretch, Repeat };

    std::vector<Vec2> points;
    bool closed = false; // also joins the last point to the first

    double width = 4;
    Shared<ValueCurve> widthCurve; // factor for the width, from the first point to the last
    Colour colour;
    Shared<Gradient> gradient; // colours from the first point to the last, multiplied with `colour`
    Joint joint = Joint::Sharp;
    Cap cap = Cap::None;

    Shared<Texture> texture; // runs along the line; its height is the line's width
    Fill fill = Fill::Stretch;

    double length() const;
    std::optional<Rect> extent() const override;
    void draw(Canvas& canvas) const override;
};
