// Where the fruits of a tree hang, for its pictures and its pickers: pixels from its foot, y upward below 0.
#pragma once
#include "engine/math/Vec2.h"
#include <array>

inline constexpr std::array<std::array<Vec2, 3>, 3> FRUIT_PLACES{
    {{{{9, -32}}}, {{{-21, -28}, {20, -33}}}, {{{-25, -32}, {2, -62}, {25, -38}}}}};
