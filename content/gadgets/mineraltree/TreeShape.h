// Positions of the fruits on a tree, for its pictures and for players who pick them: pixels from the foot,
// with negative y upward.
#pragma once
#include "engine/math/Vec2.h"
#include <array>

inline constexpr std::array<std::array<Vec2, 3>, 3> FRUIT_PLACES{
    {{{{9, -32}}}, {{{-21, -28}, {20, -33}}}, {{{-25, -32}, {2, -62}, {25, -38}}}}};
