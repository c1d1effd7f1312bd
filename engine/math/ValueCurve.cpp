/*
 * Finds the two points around a position and blends them with a cubic that meets both values and
 * both slopes.
 */
#include "engine/math/ValueCurve.h"
#include <algorithm>

double ValueCurve::at(double share) const {
    if (points.empty()) return 0;
    // Strictly greater, so `width` below stays above 0 even where two points share a position.
    auto next = std::find_if(points.begin(), points.end(), [=](const Point& p) { return p.at > share; });
    if (next == points.begin()) return next->value;
    const Point& a = next[-1];
    if (next == points.end()) return a.value;

    double width = next->at - a.at, t = (share - a.at) / width, rest = 1 - t;
    return rest * rest * (a.value * (1 + 2 * t) + a.slopeOut * width * t) +
           t * t * (next->value * (1 + 2 * rest) - next->slopeIn * width * rest);
}
