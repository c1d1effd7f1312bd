#include "engine/math/Hull.h"
#include <algorithm>

std::vector<Vec2> convexHull(std::vector<Vec2> points) {
    auto leftToRight = [](Vec2 a, Vec2 b) { return a.x != b.x ? a.x < b.x : a.y < b.y; };
    std::sort(points.begin(), points.end(), leftToRight);
    points.erase(std::unique(points.begin(), points.end()), points.end());
    if (points.size() < 3) return points;

    // Walks along the upper edge and back along the lower one, and drops corners that bend inward.
    std::vector<Vec2> hull;
    auto walk = [&](auto first, auto last) {
        size_t start = hull.size();
        for (auto p = first; p != last; ++p) {
            while (hull.size() >= start + 2 &&
                   (hull.back() - hull[hull.size() - 2]).cross(*p - hull.back()) <= 0)
                hull.pop_back();
            hull.push_back(*p);
        }
        hull.pop_back(); // the way back begins with this corner
    };
    walk(points.begin(), points.end());
    walk(points.rbegin(), points.rend());
    return hull;
}
