#pragma once
#include "engine/math/Vec2.h"
#include <span>
#include <vector>

// Cuts a polygon into triangles, three indices each. The polygon may not cross itself, and may have at most
// 65,536 corners.
std::vector<uint16_t> triangulate(std::span<const Vec2> corners);
