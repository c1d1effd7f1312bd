// The colours of the worlds. Each palette has a mood: the ramps of its world, and the light that tints
// everything else.
#pragma once
#include "art/Material.h"
#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

struct Rgb {
    uint8_t r = 0, g = 0, b = 0;
    bool operator==(const Rgb&) const = default;
};

// A ramp runs from shade to light. Hues are degrees (30 red, 100 yellow, 145 green, 200 cyan, 265 blue, 325
// magenta); `strength` is how colourful it is; `dark` and `light` are from 0 to 1 as the eye judges them.
// Shades lean to cold hues and lights to warm ones, which makes few tones look rich.
struct Ramp {
    double fromHue, toHue, strength, dark, light;
};

struct Tint {
    double hue, strength;
};

struct Mood {
    std::string_view id;
    Ramp sky, haze, rock, earth, hide; // hide: what most monsters wear, chosen to stand out from this sky
    Tint shade, sun;                   // tint the materials whose colours the world doesn't choose
    // The order of the four player colours. The game finds red, green, blue and yellow by the table
    // `paletteRgby` in systems/data/Content.h, which must fit this order.
    std::array<int, 4> players;
};

class Palette {
public:
    static constexpr int COLUMNS = 32, ROWS = 12, CELL_PIXELS = 10;
    explicit Palette(const Mood& mood);
    Rgb operator()(Pixel pixel) const { return cells[pixel.row][pixel.column]; }

private:
    void lay(Material material, const Ramp& ramp, const Mood& mood, double tint = 1);
    Rgb cells[ROWS][COLUMNS];
};

std::span<const Mood> moods();
const Mood* findMood(std::string_view id);
