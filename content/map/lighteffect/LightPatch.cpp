#include "content/map/lighteffect/LightPatch.h"

REGISTER(LightPatch, c) {
    c.field("colour", &LightPatch::colour).field("reach", &LightPatch::roundReach, &LightPatch::setRound);
}

void LightPatch::setRound(double newReach) {
    constexpr int CORNERS = 20;
    std::vector<Vec2> circle;
    for (int i = 0; i < CORNERS; ++i) circle.push_back(Vec2::fromAngle(i * TAU / CORNERS) * newReach);
    setShape(std::move(circle), newReach);
}

void LightPatch::setShape(std::vector<Vec2> newCorners, double newReach) {
    corners = std::move(newCorners);
    reach = std::max(newReach, 1.0);
}

// Draws triangles around the lamp, and a rim in which the light fades in the rock. The shader gets each
// corner's offset from the lamp, divided by the reach.
void LightPatch::draw(Canvas& canvas) const {
    constexpr double FADE_BEFORE_ROCK = 6, FADE_INTO_ROCK = 12;
    if (corners.size() < 3) return;
    std::vector<Canvas::Corner> fan{{{}, {}, colour}};
    std::vector<uint16_t> order;
    auto add = [&](Vec2 at, const Colour& tinted) { fan.push_back({at, at / reach, tinted}); };
    for (Vec2 corner : corners) {
        Vec2 way = corner.normalized();
        add(corner - way * FADE_BEFORE_ROCK, colour);
        add(corner + way * FADE_INTO_ROCK, colour.withAlpha(0));
    }
    for (size_t i = 0; i < corners.size(); ++i) {
        size_t here = 2 * i + 1, next = 2 * ((i + 1) % corners.size()) + 1;
        for (size_t index : {size_t(0), here, next, here, here + 1, next, next, here + 1, next + 1})
            order.push_back(uint16_t(index));
    }
    canvas.triangles({}, fan, order);
}
