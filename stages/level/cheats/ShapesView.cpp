/*
 * Draws the outlines of physics shapes and solid tiles as thin lines on a canvas. Each draw starts
 * at the view's parent and walks down through all its descendants. Forms become corner points in
 * the shape's own space, which a transform then carries through the world into the space of the
 * view. Nothing is kept between draws, so moved or switched off shapes show correctly the next
 * time. The view needs a parent when it is drawn.
 */
#include "stages/level/cheats/ShapesView.h"
#include "engine/physics/Shape.h"
#include "engine/physics/TileGrid.h"
#include "engine/render/Canvas.h"
#include "game/mine/TileCodes.h"

REGISTER(ShapesView, c) {}

namespace {
constexpr double LINE_WIDTH = 0.7;

std::vector<Vec2> outlineOf(const Form& form) {
    constexpr int CORNERS = 24;
    std::vector<Vec2> points;
    Vec2 half = form.halfSize;
    switch (form.kind) {
    case Form::Kind::None: break;
    case Form::Kind::Circle:
    case Form::Kind::Capsule: // two half circles with straight sides between them
        for (int i = 0; i < CORNERS; ++i) {
            // The half step keeps points off the line between the halves, so each clearly belongs
            // to one. With a radius of 4 and a half height of 10, the halves move 6 up and 6 down;
            // a circle has no straight part and stays round.
            Vec2 way = Vec2::fromAngle((i + 0.5) * 2 * PI / CORNERS) * form.radius;
            double straight = std::max(half.y - form.radius, 0.0);
            points.push_back(way + Vec2(0, way.y < 0 ? -straight : straight));
        }
        break;
    case Form::Kind::Rectangle: points = {-half, {half.x, -half.y}, half, {-half.x, half.y}}; break;
    case Form::Kind::Polygon:
    case Form::Kind::Segment: points = form.points; break;
    }
    return points;
}

void drawBelow(const Node& node, Canvas& canvas, const Transform& toOwn) {
    for (auto& child : node.children()) {
        if (auto shape = as<Shape>(child.get())) {
            auto owner = as<Collider>(shape->parent());
            bool isArea = owner && owner->kind() == Collider::Kind::Area;
            auto colour = Colour::fromHex(!shape->isOn() ? "#9a9a9a80" : isArea ? "#4fb4ff" : "#5cff7a");
            auto points = outlineOf(shape->form());
            Transform place = toOwn * shape->globalTransform();
            // The remainder joins the last point to the first, which closes the outline. A form
            // without points draws nothing.
            for (size_t i = 0; i < points.size(); ++i)
                canvas.line(place.toOuter(points[i]), place.toOuter(points[(i + 1) % points.size()]),
                            LINE_WIDTH, colour);
        } else if (auto tile = as<TileBody>(child.get()); tile && !tile->isOff()) {
            Vec2 size = Vec2::ONE * TILE_SIZE, centre = toOwn.toOuter(tile->globalPosition());
            Rect square(centre - size / 2, size);
            if (canvas.shows(square)) canvas.frame(square, LINE_WIDTH, Colour::fromHex("#5cff7a80"));
        }
        drawBelow(*child, canvas, toOwn);
    }
}
} // namespace

void ShapesView::draw(Canvas& canvas) const { drawBelow(*parent(), canvas, globalTransform().inverse()); }
