// A corner where four cells of the mine meet, at least one of them solid. Corner (x, y) is the lower right
// one of cell (x, y). Pictures of ore reach over corners, and plants grow along them.
#pragma once
#include "engine/core/Object.h"
#include "engine/math/Hash.h"
#include <map>
#include <string>
#include <unordered_map>

class Sprite;

struct Corner {
    static constexpr std::string_view MIXED = "mixed"; // biome of a corner where layers meet
    // Bits of the solid cells: upper left 1, upper right 2, lower right 4, lower left 8. So 12 is a floor, 3
    // a ceiling, 9 a wall on the left.
    int layout = 0;
    std::string biome;
    std::map<int, Weak<Sprite>> overlays{}; // pictures of ore, by resource
};
using Corners = std::unordered_map<Vec2i, Corner>;
