// Points that push each other apart. F1 adds more.
#pragma once
#include "engine/scene/Node2D.h"

class ColourRect;

class DistributePoints : public Node2D {
    NODE(DistributePoints, Node2D)
public:
    struct Point {
        ColourRect* shown;
        double weight; // how hard the point pushes others
    };
    std::vector<Point> points;
    void addPoint();
    void frame(double dt) override;

private:
    Vec2 pushOn(const Point& point) const;
};
