// The cable from a relic switch to the relic's hall. It sags, disappears in the rock and comes out again.
// Once the switch is used, light in the cable shows the way.
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Material.h"
#include "engine/scene/Path.h"

class CableSegment;

class CablePath : public Path {
    NODE(CablePath, Path)
public:
    double smoothness = 6, curveBias = 0.5, skipFactor = 0.8, inbetweenStrength = 0.3;
    Vec2 startPoint, endPoint{1, 0}; // set before it enters the tree

    void activate();
    void deactivate(); // fades the light out within a second
    const std::vector<Weak<CableSegment>>& lines() const { return dashes; }

    void onReady() override;

private:
    std::vector<Vec2> controlPoints(Random& dice) const;
    void layCurve(Random& dice);
    void cutIntoDashes(Random& dice);
    void addDash(std::span<const Vec2> points, double offset, double length);
    bool isInCave(Vec2 place) const;

    std::vector<Weak<CableSegment>> dashes; // each piece is followed by its shadow
    Shared<Material> dark, lit;             // `lit` is set while the cable has light
};
