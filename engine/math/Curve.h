// A bent way through points, measured in pixels along it: flights, walk paths, cables.
//   Curve flight({{position(), {}, {0, -150}}, {goal, {-80, 0}}});
//   setPosition(flight.at(progress += speed * dt));
// It is baked into even steps whenever it changes: straight between them, and cheap to read.
#pragma once
#include "engine/math/Vec2.h"
#include <vector>

class Curve {
public:
    struct Point {
        Vec2 position;
        Vec2 in = {}, out = {}; // handles, seen from the position: they pull the arcs before and behind it
        bool operator==(const Point&) const = default;
    };

    Curve() = default;
    explicit Curve(std::vector<Point> points, double step = 5) : points_(std::move(points)) { setStep(step); }

    const std::vector<Point>& points() const { return points_; }
    void add(const Point& point);
    void set(size_t index, const Point& point); // there must be one
    void move(Vec2 by);
    void clear();

    double step() const { return step_; }
    void setStep(double pixels);

    // Distances below 0 and beyond the length stop at the ends. An empty curve answers zero.
    double length() const { return distances.empty() ? 0 : distances.back(); }
    Vec2 at(double distance) const;
    Vec2 direction(double distance) const;
    Vec2 nearestPoint(Vec2 to) const { return at(nearestDistance(to)); }
    double nearestDistance(Vec2 to) const; // along the curve, of its point nearest to this one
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
    std::vector<double> distances; // of the baked points
    double sinceStep = 0;          // how far the end lies behind the last even step
};
