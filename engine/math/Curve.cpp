#include "engine/math/Curve.h"
#include "engine/math/Bezier.h"
#include <algorithm>

namespace {
constexpr double LEAST_STEP_PIXELS = 0.5;
constexpr double MERGE_DISTANCE = 0.05; // pixels; baked points this near to an arc's end give way to it
constexpr double LONGEST_ARC = 1e5;     // pixels; longer arcs come from invalid numbers and aren't cut up
} // namespace

void Curve::add(const Point& point) {
    points_.push_back(point);
    if (points_.size() == 1)
        put(point.position);
    else
        bakeArc(points_[points_.size() - 2], point);
}

void Curve::set(size_t index, const Point& point) {
    points_.at(index) = point;
    bake();
}

void Curve::move(Vec2 by) {
    for (Point& point : points_) point.position += by;
    bake();
}

void Curve::clear() {
    points_.clear();
    bake();
}

void Curve::setStep(double pixels) {
    step_ = pixels > LEAST_STEP_PIXELS ? pixels : LEAST_STEP_PIXELS;
    bake();
}

void Curve::bake() {
    baked.clear();
    distances.clear();
    sinceStep = 0;
    if (!points_.empty()) put(points_[0].position);
    for (size_t i = 1; i < points_.size(); ++i) bakeArc(points_[i - 1], points_[i]);
}

// Adds a baked point every `step_` pixels, and one at the arc's end. A step may begin in one arc and end in
// the next.
void Curve::bakeArc(const Point& from, const Point& to) {
    if (sinceStep > MERGE_DISTANCE) drop(); // removes the old end, which is now in the middle of the curve
    Vec2 a = from.position, b = a + from.out, d = to.position, c = d + to.in;
    double most = a.distanceTo(b) + b.distanceTo(c) + c.distanceTo(d);
    if (!(most < LONGEST_ARC)) {
        sinceStep = 0;
        return put(d);
    }
    int pieces = from.out == Vec2() && to.in == Vec2() ? 1 : 1 + cut(most / step_ * 8);

    Vec2 here = a;
    for (int i = 1; i <= pieces; ++i) {
        Vec2 next = i == pieces ? d : bezier(a, b, c, d, double(i) / pieces);
        double way = here.distanceTo(next);
        while (sinceStep + way >= step_) {
            double part = step_ - sinceStep;
            here = here.moveToward(next, part);
            way -= part;
            sinceStep = 0;
            put(here);
        }
        sinceStep += way;
        here = next;
    }
    if (sinceStep <= MERGE_DISTANCE && baked.size() > 1) drop();
    put(d);
}

void Curve::put(Vec2 point) {
    distances.push_back(baked.empty() ? 0 : distances.back() + baked.back().distanceTo(point));
    baked.push_back(point);
}

void Curve::drop() {
    distances.pop_back();
    baked.pop_back();
}

// Index of the baked point that ends the straight piece at this distance. Needs at least two points.
size_t Curve::stretchEnd(double distance) const {
    auto beyond = std::upper_bound(distances.begin() + 1, distances.end() - 1, distance);
    return beyond - distances.begin();
}

Vec2 Curve::at(double distance) const {
    if (baked.empty()) return {};
    if (!(distance > 0)) return baked.front();
    if (distance >= length()) return baked.back();
    size_t i = stretchEnd(distance);
    return baked[i - 1].lerp(baked[i], inverseLerp(distances[i - 1], distances[i], distance));
}

Vec2 Curve::direction(double distance) const {
    if (baked.size() < 2) return {};
    size_t i = stretchEnd(distance);
    return baked[i - 1].directionTo(baked[i]);
}

double Curve::nearestDistance(Vec2 to) const {
    double best = 0, bestSquared = baked.empty() ? 0 : baked[0].distanceSquaredTo(to);
    for (size_t i = 1; i < baked.size(); ++i) {
        Vec2 from = baked[i - 1], way = baked[i] - from;
        double share = clamp((to - from).dot(way) / way.lengthSquared(), 0, 1);
        double squared = (from + way * share).distanceSquaredTo(to);
        if (squared < bestSquared) {
            bestSquared = squared;
            best = lerp(distances[i - 1], distances[i], share);
        }
    }
    return best;
}
