// Which plant suits which piece of wall.
#pragma once
#include "engine/math/Vec2.h"
#include <span>
#include <string_view>
#include <vector>

struct DecorPattern {
    static constexpr int ANY = -1, OPEN = 0; // besides the layouts of a Corner

    std::vector<std::vector<int>> columns; // from left to right, each from its top
    std::string_view scene;                // in content/map/decorations/
    bool flipped = false;

    Vec2i size() const { return {int(columns.size()), int(columns[0].size())}; }

    static std::span<const DecorPattern> of(std::string_view biome); // none grow in an unknown one
};
