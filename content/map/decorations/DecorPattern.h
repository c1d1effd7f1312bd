// Tells which plant fits on which piece of wall.
#pragma once
#include "engine/math/Vec2.h"
#include <span>
#include <string_view>
#include <vector>

struct DecorPattern {
    // Each corner of a pattern has a layout (see Corner::layout) or one of these values. ANY: the corner
    // doesn't matter. OPEN: no rock touches the corner.
    static constexpr int ANY = -1, OPEN = 0;

    // Layouts of its corners: columns from left to right, each from the top.
    std::vector<std::vector<int>> columns;
    std::string_view scene; // in content/map/decorations/
    bool flipped = false;

    Vec2i size() const { return {int(columns.size()), int(columns[0].size())}; }

    static std::span<const DecorPattern> of(std::string_view biome); // empty for an unknown biome
};
