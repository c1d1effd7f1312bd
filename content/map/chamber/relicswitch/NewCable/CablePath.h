// The cable from a relic switch to the relic's hall, laid long ago by hand: it sags, dives into the rock and
// comes out again. Lit, it leads the way.
#pragma once
#include "engine/math/Random.h"
#include "engine/render/Material.h"
#include "engine/scene/Path.h"

class CableSegment;

class CablePath : public Path {
    NODE(CablePath, Path)
public:
    double smoothness = 6, curveBias = 0.5, skipFactor = 0.8, inbetweenStrength = 0.3;
    Vec2 startPoint, endPoint{1, 0}; // before it comes into the tree

    void activate();
    void deactivate(); // all dark a second later
    const std::vector<Weak<CableSegment>>& lines() const { return dashes; }

    void onReady() override;

private:
    std::vector<Vec2> controlPoints(Random& dice) const;
    void layCurve(Random& dice);
    void cutIntoDashes(Random& dice);
    void addDash(std::span<const Vec2> points, double offset, double length);
    bool isInCave(Vec2 place) const;

    std::vector<Weak<CableSegment>> dashes; // each followed by its shadow
    Shared<Material> dark, lit;             // the latter while it is
};
