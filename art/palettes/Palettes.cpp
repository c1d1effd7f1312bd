#include "art/palettes/Palettes.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// What brings its own colour into every world.
struct Own {
    Material material;
    Ramp ramp;
};
constexpr Own OWN[] = {
    {PLATE, {235, 195, .065, .17, .90}},   {ENERGY, {285, 180, .170, .24, .96}},
    {TRIM, {20, 85, .105, .17, .92}},      {DOME, {265, 225, .055, .16, .93}},
    {WALL, {300, 30, .030, .13, .62}},     {FLOOR, {10, 60, .060, .14, .66}},
    {PIPE, {280, 215, .035, .14, .74}},    {WINDOW, {15, 95, .150, .20, .97}},
    {LAMP, {20, 95, .150, .19, .97}},      {IRON, {5, 70, .150, .19, .88}},
    {WATER, {275, 205, .125, .20, .94}},   {SAND, {75, 108, .110, .24, .97}},
    {COBALT, {300, 262, .205, .18, .82}},  {RELIC, {190, 150, .110, .18, .93}},
    {CORE, {330, 20, .190, .20, .94}},     {BONE, {30, 95, .035, .20, .96}},
    {MOSS, {200, 125, .105, .17, .84}},    {STEEL, {270, 225, .038, .15, .96}},
    {BRASS, {15, 90, .110, .16, .93}},     {GLASS, {265, 190, .115, .19, .97}},
    {RUBBER, {300, 270, .030, .12, .58}},  {LEAF, {195, 125, .145, .17, .88}},
    {BARK, {350, 60, .060, .14, .70}},     {FRUIT, {350, 60, .185, .20, .92}},
    {MUSHROOM, {320, 20, .110, .18, .92}}, {PORTAL, {295, 320, .200, .20, .92}},
    {SMOKE, {285, 250, .030, .18, .80}},   {FIRE, {10, 98, .195, .24, .97}},
    {CLOTH, {345, 50, .060, .17, .92}},    {BEACON, {175, 160, .160, .20, .94}},
    {ROPE, {30, 85, .055, .17, .84}},      {BLAST, {355, 60, .200, .20, .94}},
    {CRYSTAL, {315, 195, .140, .20, .96}}, {SLIME, {180, 130, .150, .20, .90}},
    {SHELL, {285, 330, .060, .14, .74}},   {DANGER, {10, 45, .225, .20, .92}},
    {PANEL, {280, 262, .038, .15, .60}},   {FRAME, {300, 65, .070, .18, .90}},
    {TEXT, {290, 90, .030, .22, .975}},    {WARNING, {5, 35, .195, .20, .86}},
};
constexpr Ramp PLAYERS[4] = {{5, 45, .205, .19, .86}, // red, green, blue, yellow
                             {175, 130, .180, .19, .90},
                             {285, 235, .175, .20, .88},
                             {45, 100, .165, .22, .95}};

constexpr Mood MOODS[] = {
    // World 1, the violet highlands: dusk, a rosy morning, a night of glow-worms.
    {"palette_1_1",
     {285, 345, .095, .15, .56},
     {295, 335, .075, .20, .50},
     {300, 350, .050, .13, .50},
     {290, 320, .055, .12, .40},
     {355, 60, .100, .15, .88},
     {295, .022},
     {70, .012},
     {0, 1, 2, 3}},
    {"palette_1_2",
     {255, 40, .080, .24, .66},
     {265, 10, .070, .26, .58},
     {280, 25, .045, .14, .52},
     {270, 340, .050, .14, .43},
     {325, 20, .120, .14, .84},
     {265, .016},
     {50, .020},
     {0, 1, 2, 3}},
    {"palette_1_3",
     {275, 205, .075, .11, .44},
     {270, 215, .060, .15, .40},
     {280, 240, .045, .12, .47},
     {275, 230, .045, .10, .34},
     {35, 80, .095, .14, .88},
     {270, .034},
     {190, .018},
     {0, 1, 2, 3}},
};
constexpr double TURN = std::numbers::pi / 180;

struct Lab {
    double l, a, b;
};

// Out of the perceptual space the ramps are written in, into what a screen takes. False if no screen can.
bool toRgb(Lab c, double (&rgb)[3]) {
    double l = std::pow(c.l + 0.3963377774 * c.a + 0.2158037573 * c.b, 3);
    double m = std::pow(c.l - 0.1055613458 * c.a - 0.0638541728 * c.b, 3);
    double s = std::pow(c.l - 0.0894841775 * c.a - 1.2914855480 * c.b, 3);
    double linear[3] = {4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
                        -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
                        -0.0041960863 * l - 0.7034186147 * m + 1.7076147010 * s};
    bool fits = true;
    for (int i = 0; i < 3; ++i) {
        fits &= linear[i] > -0.0005 && linear[i] < 1.0005;
        double v = std::clamp(linear[i], 0.0, 1.0);
        rgb[i] = v <= 0.0031308 ? 12.92 * v : 1.055 * std::pow(v, 1 / 2.4) - 0.055;
    }
    return fits;
}

Rgb screen(Lab c) {
    double rgb[3];
    while (!toRgb(c, rgb) && std::hypot(c.a, c.b) > 0.002) c.a *= 0.96, c.b *= 0.96; // paler, not another hue
    auto byte = [&](int i) { return uint8_t(std::clamp(std::lround(rgb[i] * 255), 2l, 253l)); };
    return {byte(0), byte(1), byte(2)}; // never pure black or white: such a cell would count as empty
}
} // namespace

void Palette::lay(Material material, const Ramp& ramp, const Mood& mood, double tint) {
    double turn = std::remainder(ramp.toHue - ramp.fromHue, 360);
    for (int tone = 0; tone < material.tones; ++tone) {
        double t = double(tone) / (material.tones - 1);
        double light = std::lerp(ramp.dark, ramp.light, std::pow(t, 0.92));
        double hue = (ramp.fromHue + turn * t) * TURN;
        double strength =
            ramp.strength * (0.45 + 0.55 * std::sin(std::numbers::pi * std::min(1.0, 0.12 + t * 0.8)));
        Lab c{light, std::cos(hue) * strength, std::sin(hue) * strength};
        for (auto [falls, share] : {std::pair{mood.shade, 1 - t}, {mood.sun, t}}) {
            c.a += std::cos(falls.hue * TURN) * falls.strength * share * tint;
            c.b += std::sin(falls.hue * TURN) * falls.strength * share * tint;
        }
        cells[material.row][material.first + tone] = screen(c);
    }
}

Palette::Palette(const Mood& mood) {
    for (const Own& own : OWN) lay(own.material, own.ramp, mood, own.material.row == PANEL.row ? 0.5 : 1);
    for (int i = 0; i < 4; ++i) lay(PLAYER[i], PLAYERS[mood.players[size_t(i)]], mood, 0.4);
    lay(SKY, mood.sky, mood, 0);
    lay(HAZE, mood.haze, mood, 0);
    lay(ROCK, mood.rock, mood, 0);
    lay(EARTH, mood.earth, mood, 0);
    lay(HIDE, mood.hide, mood, 0.5);
}

std::span<const Mood> moods() { return MOODS; }

const Mood* findMood(std::string_view id) {
    for (const Mood& mood : MOODS)
        if (mood.id == id) return &mood;
    return nullptr;
}
