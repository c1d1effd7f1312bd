// A number that changes smoothly over a range from 0 to 1, such as the width along a line.
#pragma once
#include <vector>

struct ValueCurve {
    struct Point {
        double at = 0, value = 0;
        double slopeIn = 0, slopeOut = 0; // 0 unless set, so that the curve is level at each point
        bool operator==(const Point&) const = default;
    };
    std::vector<Point> points; // ordered by `at`

    double at(double share) const; // constant beyond its ends; 0 without points
    bool operator==(const ValueCurve&) const = default;
};
