// A number that changes smoothly between points, from 0 to 1: the width of a line, the volume of a loop.
#pragma once
#include <vector>

struct ValueCurve {
    struct Point {
        double at = 0, value = 0;
        double slopeIn = 0, slopeOut = 0; // 0 unless set, so that the curve is level at each point
        bool operator==(const Point&) const = default;
    };
    std::vector<Point> points; // points from left to right

    double at(double share) const; // constant beyond its ends; 0 without points
    bool operator==(const ValueCurve&) const = default;
};
