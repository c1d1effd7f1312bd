// A line through points that code moves as it likes: ropes, beams, trails, the aim of a weapon.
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
    bool closed = false; // back to the first point

    double width = 4;
    Shared<ValueCurve> widthCurve; // share of the width, from the first point to the last
    Colour colour;
    Shared<Gradient> gradient; // along the line, times the colour
    Joint joint = Joint::Sharp;
    Cap cap = Cap::None;

    Shared<Texture> texture; // lies along the line, as high as the line is wide
    Fill fill = Fill::Stretch;

    double length() const;
    std::optional<Rect> extent() const override;
    void draw(Canvas& canvas) const override;
};
