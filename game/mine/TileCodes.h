// The contents of cells in a mine. Saves and packets contain these numbers, so they may not change.
#pragma once
#include <array>
#include <string_view>
#include <utility>

constexpr int TILE_SIZE = 24; // pixels of a side

enum TileCode : int {
    TILE_EMPTY = -1, // dug out, open from the start, or outside the mine
    TILE_IRON = 0,
    TILE_WATER = 1,
    TILE_SAND = 2,
    // From here to 9, the cell belongs to an object in the mine and may not be overwritten.
    TILE_GADGET = 3,
    TILE_RELIC = 4,
    TILE_NEST = 5,
    TILE_RELIC_SWITCH = 6,
    TILE_SUPPLEMENT = 7,
    TILE_CAVE = 9,
    TILE_DIRT_START = 10,
    TILE_DIRT_MARK_BLOCKED_FOR_CHAMBER = 11,
    TILE_BORDER = 19,
};
constexpr bool isSpecialTile(int code) { return code >= TILE_GADGET && code <= TILE_CAVE; }

// The names of tiles in data files and drops.
constexpr std::array<std::pair<int, std::string_view>, 10> TILE_ID_TO_STRING_MAP{{
    {TILE_EMPTY, ""},
    {TILE_IRON, "iron"},
    {TILE_WATER, "water"},
    {TILE_SAND, "sand"},
    {TILE_GADGET, "gadget"},
    {TILE_RELIC, "relic"},
    {TILE_NEST, "nest"},
    {TILE_RELIC_SWITCH, "relicswitch"},
    {TILE_SUPPLEMENT, "powercore"},
    {TILE_BORDER, "border"},
}};
constexpr std::string_view tileType(int code) {
    for (auto& [known, word] : TILE_ID_TO_STRING_MAP)
        if (known == code) return word;
    return "dirt";
}

enum Hardness : int {
    HARDNESS_VERY_SOFT,
    HARDNESS_SOFT,
    HARDNESS_MEDIUM,
    HARDNESS_HARD,
    HARDNESS_VERY_HARD,
    HARDNESS_INDESTRUCTIBLE,
};

// What can cover a tile: plants and worms.
constexpr std::string_view TILE_OVERLAY_ROOTS = "roots", TILE_OVERLAY_MYZEL = "myzel",
                           TILE_OVERLAY_WORMS = "worms";
