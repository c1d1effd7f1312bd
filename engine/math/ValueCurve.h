// A number that changes along 0 to 1: the width of a line, the volume of a loop, the glow of a pickup.
#pragma once
#include <vector>

struct ValueCurve {
    struct Point {
        double at = 0, value = 0;
        double slopeIn = 0, slopeOut = 0; // level unless set, so that it eases from point to point
        bool operator==(const Point&) const = default;
    };
    std::vector<Point> points; // from left to right

    double at(double share) const; // level beyond its ends; 0 without points
    bool operator==(const ValueCurve&) const = default;
};
