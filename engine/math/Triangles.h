#pragma once
#include "engine/math/Vec2.h"
#include <span>
#include <vector>

// Cuts any polygon that doesn't cross itself into triangles, three indices each. At most 65,536 corners.
std::vector<uint16_t> triangulate(std::span<const Vec2> corners);
