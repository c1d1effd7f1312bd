// The layout of the palette, the same for every picture. Pictures are painted in index colours: a pixel names
// a cell of the palette (32 columns, 12 rows), and the world's palette says which colour that cell has.
//
//   A row is a family of things. It is cut into ramps, one for each material, from the outline
//   (tone 0) over shade and light to the glint (the last tone).
//
//   row  columns  0..7      8..15      16..23     24..31
//    0   Kolv     PLATE     ENERGY     TRIM       DOME
//    1   cellar   WALL      FLOOR      PIPE       WINDOW
//    2   Tarrow   LAMP      then the colours of the players, six tones each: PLAYER[0] to PLAYER[3]
//    3   ore      IRON      WATER      SAND       COBALT
//    4   chambers RELIC     CORE       BONE       MOSS
//    5   machines STEEL     BRASS      GLASS      RUBBER
//    6   plants   LEAF      BARK       FRUIT      MUSHROOM
//    7   effects  PORTAL    SMOKE      FIRE       CLOTH
//    8   mining   BEACON    ROPE       BLAST      CRYSTAL
//    9   monsters SLIME     HIDE       SHELL      DANGER
//   10   world    SKY       HAZE       ROCK       EARTH
//   11   interface PANEL    FRAME      TEXT       WARNING
//
// Code and scenes also use single cells as colours: column 6 of row 2 for the sparks of a drill, columns 1
// and 15 of row 0 for the dark and light parts of a bolt. If a ramp moves, change them as well.
#pragma once
#include <cstdint>

struct Material {
    uint8_t row = 0, first = 0, tones = 8;
    constexpr bool operator==(const Material&) const = default;
};

inline constexpr Material PLATE{0, 0}, ENERGY{0, 8}, TRIM{0, 16}, DOME{0, 24};
inline constexpr Material WALL{1, 0}, FLOOR{1, 8}, PIPE{1, 16}, WINDOW{1, 24};
inline constexpr Material LAMP{2, 0}, PLAYER[4]{{2, 8, 6}, {2, 14, 6}, {2, 20, 6}, {2, 26, 6}};
inline constexpr Material IRON{3, 0}, WATER{3, 8}, SAND{3, 16}, COBALT{3, 24};
inline constexpr Material RELIC{4, 0}, CORE{4, 8}, BONE{4, 16}, MOSS{4, 24};
inline constexpr Material STEEL{5, 0}, BRASS{5, 8}, GLASS{5, 16}, RUBBER{5, 24};
inline constexpr Material LEAF{6, 0}, BARK{6, 8}, FRUIT{6, 16}, MUSHROOM{6, 24};
inline constexpr Material PORTAL{7, 0}, SMOKE{7, 8}, FIRE{7, 16}, CLOTH{7, 24};
inline constexpr Material BEACON{8, 0}, ROPE{8, 8}, BLAST{8, 16}, CRYSTAL{8, 24};
inline constexpr Material SLIME{9, 0}, HIDE{9, 8}, SHELL{9, 16}, DANGER{9, 24};
inline constexpr Material SKY{10, 0}, HAZE{10, 8}, ROCK{10, 16}, EARTH{10, 24};
inline constexpr Material PANEL{11, 0}, FRAME{11, 8}, TEXT{11, 16}, WARNING{11, 24};

// One pixel of a picture: its cell of the palette, and how much it covers the pixels behind it.
struct Pixel {
    uint8_t column = 0, row = 0, alpha = 0;
    constexpr bool operator==(const Pixel&) const = default;
};

constexpr Pixel pixel(Material material, int tone, int alpha = 255) {
    int last = material.tones - 1;
    return {uint8_t(material.first + (tone < 0      ? 0
                                      : tone > last ? last
                                                    : tone)),
            material.row, uint8_t(alpha)};
}
