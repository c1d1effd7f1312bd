// A smooth curve through points, for flights and cables. Places on it are given in pixels from its start.
//   Curve flight({{position(), {}, {0, -150}}, {goal, {-80, 0}}});
//   setPosition(flight.at(progress += speed * dt));
// Each change lays "baked" points along the curve, `step` pixels apart, with straight lines between them, so
// that reading it is cheap.
#pragma once
#include "engine/math/Vec2.h"
#include <vector>

class Curve {
public:
    struct Point {
        Vec2 position;
        Vec2 in = {}, out = {}; // Bézier handles before and after the point, relative to it
        bool operator==(const Point&) const = default;
    };

    Curve() = default;
    explicit Curve(std::vector<Point> points, double step = 5) : points_(std::move(points)) { setStep(step); }

    const std::vector<Point>& points() const { return points_; }
    void add(const Point& point);
    void set(size_t index, const Point& point); // the point must exist
    void move(Vec2 by);
    void clear();

    double step() const { return step_; }
    void setStep(double pixels);

    // Distances below 0 or beyond the length mean the ends. An empty curve gives zero.
    double length() const { return distances.empty() ? 0 : distances.back(); }
    Vec2 at(double distance) const;
    Vec2 direction(double distance) const;
    Vec2 nearestPoint(Vec2 to) const { return at(nearestDistance(to)); }
    double nearestDistance(Vec2 to) const; // pixels from the start to the curve's point nearest to `to`
    const std::vector<Vec2>& bakedPoints() const { return baked; }

private:
    size_t stretchEnd(double distance) const;
    void bake();
    void bakeArc(const Point& from, const Point& to);
    void put(Vec2 point);
    void drop();

    std::vector<Point> points_;
    double step_ = 5;
    std::vector<Vec2> baked;
    std::vector<double> distances; // the distance of each baked point from the start
    double sinceStep = 0;          // pixels of the last, incomplete step
};
