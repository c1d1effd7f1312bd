#pragma once
#include "engine/math/Vec2.h"
#include <vector>

// The corners of the convex hull around the points, clockwise on the screen. Points on its edges are left
// out.
std::vector<Vec2> convexHull(std::vector<Vec2> points);
