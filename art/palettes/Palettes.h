// The colours of the worlds: the same pictures under another sky. A palette is a mood, told by the ramps of
// its world and by the light that falls on everything else.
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

// From shade to light: hue in degrees (30 red, 100 yellow, 145 green, 200 cyan, 265 blue, 325 magenta),
// colour strength, and lightness as the eye judges it, 0 to 1. Shades lean to the cold and lights to the
// warm; that is what makes few tones look rich.
struct Ramp {
    double fromHue, toHue, strength, dark, light;
};

struct Tint {
    double hue, strength;
};

struct Mood {
    std::string_view id;
    Ramp sky, haze, rock, earth, hide; // hide: what most monsters wear, chosen to stand out from this sky
    Tint shade, sun;                   // the light on everything that brings its own colour
    // Which of the four player colours lies in each slot: code asks for red, green, blue and yellow through a
    // table of its own for every palette, and must get just these.
    std::array<int, 4> players;
};

class Palette {
public:
    static constexpr int COLUMNS = 32, ROWS = 12, CELL = 10;
    explicit Palette(const Mood& mood);
    Rgb operator()(Pixel pixel) const { return cells[pixel.row][pixel.column]; }

private:
    void lay(Material material, const Ramp& ramp, const Mood& mood, double tint = 1);
    Rgb cells[ROWS][COLUMNS];
};

std::span<const Mood> moods();
const Mood* findMood(std::string_view id);
