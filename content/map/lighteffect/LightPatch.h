// A polygon of light around its source, from which all corners must be visible. The light fades with the
// distance from the source, and ends at `reach` pixels.
#pragma once
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"

class LightPatch : public Drawn {
    NODE(LightPatch, Drawn)
public:
    Colour colour;
    void setShape(std::vector<Vec2> corners, double reach);
    void setRound(double reach); // a full circle, as if there were no rock
    double roundReach() const { return reach; }

    std::optional<Rect> extent() const override { return Rect(-reach, -reach, 2 * reach, 2 * reach); }
    void draw(Canvas& canvas) const override;

private:
    std::vector<Vec2> corners;
    double reach = 1;
};
