#include "content/map/lighteffect/LightPatch.h"

REGISTER(LightPatch, c) { c.field("colour", &LightPatch::colour); }

void LightPatch::setShape(std::vector<Vec2> newCorners, double newReach) {
    corners = std::move(newCorners);
    reach = std::max(newReach, 1.0);
}

// A fan about the lamp. The shader gets the way from there, in reaches.
void LightPatch::draw(Canvas& canvas) const {
    if (corners.size() < 3) return;
    std::vector<Canvas::Corner> fan{{{}, {}, colour}};
    std::vector<uint16_t> order;
    for (Vec2 corner : corners) fan.push_back({corner, corner / reach, colour});
    for (size_t i = 0; i < corners.size(); ++i)
        for (size_t index : {size_t(0), i + 1, (i + 1) % corners.size() + 1}) order.push_back(uint16_t(index));
    canvas.triangles({}, fan, order);
}
