#pragma once
#include "engine/math/Vec2.h"
#include <vector>

// The corners of a tight band around all points, in the order of positive angles; without points on its
// edges.
std::vector<Vec2> convexHull(std::vector<Vec2> points);
