// Where four cells of the mine meet and at least one of them is solid: corner (x, y) is the lower right one of
// cell (x, y). Ore reaches over them, and plants grow along them.
#pragma once
#include "engine/core/Object.h"
#include "engine/math/Hash.h"
#include <map>
#include <string>
#include <unordered_map>

class Sprite;

struct Corner {
    static constexpr std::string_view MIXED = "mixed"; // of cells of several layers
    // Which of its cells are solid: upper left 1, upper right 2, lower right 4, lower left 8. So 12 is a floor,
    // 3 a ceiling, 9 a wall on the left.
    int layout = 0;
    std::string biome;
    std::map<int, Weak<Sprite>> overlays{}; // by resource
};
using Corners = std::unordered_map<Vec2i, Corner>;
