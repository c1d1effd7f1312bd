/*
 * Turns ramps, given as hues, strength and light, into the RGB cells of a palette. The tables hold
 * the ramps of materials that look much the same everywhere, those of the four players, and those
 * of each mood. The `Palette` constructor passes them one by one to `lay`, which spreads a ramp
 * over the tones of its material, mixes in the two lights of the mood and stores what `screen`
 * makes of each colour. `screen` in turn calls `toRgb` until the colour fits. `moods` and
 * `findMood` give access to the table itself, so what they return stays valid as long as the
 * program runs.
 */
#include "art/palettes/Palettes.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// Materials that have a colour of their own; the light of a world only tints it.
struct Own {
    Material material;
    Ramp ramp;
};
// The numbers follow the order of `Ramp`: PLATE runs from hue 235 in its darkest tone to 195 in
// its lightest, with strength .065 and light from .17 to .90. A material that is neither here nor
// laid by name in the constructor keeps black cells, which count as empty.
constexpr Own OWN[] = {
    {PLATE, {235, 195, .065, .17, .90}},   {ENERGY, {285, 180, .170, .24, .96}},
    {TRIM, {20, 85, .105, .17, .92}},      {DOME, {265, 225, .055, .16, .93}},
    {WALL, {300, 30, .030, .13, .62}},     {FLOOR, {10, 60, .060, .14, .66}},
    {PIPE, {280, 215, .035, .14, .74}},    {WINDOW, {15, 95, .150, .20, .97}},
    {LAMP, {20, 95, .150, .19, .97}},      {IRON, {12, 72, .155, .27, .93}},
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
// `Mood::players` holds indices into this table, so its order can't change without changing every
// mood. Each mood must name all four indices once, or two players would look alike.
constexpr Ramp PLAYERS[4] = {{5, 45, .205, .19, .86}, // red, green, blue, yellow
                             {175, 130, .180, .19, .90},
                             {285, 235, .175, .20, .88},
                             {45, 100, .165, .22, .95}};

// clang-format off
constexpr Mood MOODS[] = {
    // The values of each mood, line by line:
    // sky, haze
    // rock, earth, hide
    // shade, sun, players

    // World 1, the violet highlands: dusk, a rosy morning, a night of glow-worms.
    {"palette_1_1", {285, 345, .095, .15, .56}, {295, 335, .075, .20, .50},
     {300, 350, .050, .13, .50}, {290, 320, .055, .12, .40}, {355, 60, .100, .15, .88},
     {295, .022}, {70, .012}, {0, 1, 2, 3}},
    {"palette_1_2", {252, 45, .085, .32, .76}, {262, 15, .070, .30, .64},
     {280, 25, .045, .14, .52}, {270, 340, .050, .14, .43}, {235, 180, .100, .13, .80},
     {265, .016}, {50, .020}, {0, 1, 2, 3}},
    {"palette_1_3", {275, 205, .075, .11, .44}, {270, 215, .060, .15, .40},
     {280, 240, .045, .12, .47}, {275, 230, .045, .10, .34}, {35, 80, .095, .14, .88},
     {270, .034}, {190, .018}, {0, 1, 2, 3}},
    // World 2, the rust desert: haze at noon, a storm at evening, the cold after it.
    {"palette_2_1", {45, 85, .075, .26, .66}, {35, 75, .070, .25, .58},
     {15, 55, .060, .13, .52}, {20, 60, .070, .14, .45}, {235, 185, .085, .15, .86},
     {40, .016}, {85, .022}, {1, 0, 2, 3}},
    {"palette_2_2", {5, 48, .125, .17, .60}, {0, 35, .095, .19, .50},
     {350, 35, .055, .13, .50}, {355, 40, .065, .12, .40}, {270, 205, .085, .15, .88},
     {10, .026}, {60, .024}, {2, 0, 1, 3}},
    {"palette_2_3", {268, 242, .070, .11, .43}, {285, 275, .045, .15, .40},
     {320, 30, .045, .12, .48}, {310, 20, .045, .10, .35}, {45, 90, .105, .14, .90},
     {270, .030}, {250, .010}, {2, 1, 0, 3}},
    // World 3, the mushroom fens: fog at sunrise, an aurora, rain.
    {"palette_3_1", {205, 150, .050, .22, .63}, {198, 150, .050, .24, .56},
     {225, 165, .038, .13, .50}, {190, 140, .052, .13, .42}, {335, 25, .125, .14, .82},
     {190, .018}, {120, .014}, {2, 1, 0, 3}},
    {"palette_3_2", {282, 160, .095, .11, .52}, {272, 185, .065, .14, .42},
     {262, 200, .042, .12, .48}, {255, 170, .048, .10, .36}, {10, 75, .115, .15, .89},
     {260, .028}, {165, .018}, {1, 2, 0, 3}},
    {"palette_3_3", {262, 225, .032, .17, .52}, {255, 215, .028, .20, .46},
     {240, 180, .028, .13, .48}, {205, 140, .038, .12, .39}, {35, 92, .100, .15, .88},
     {240, .020}, {200, .008}, {0, 2, 1, 3}},
    // World 4, the ice: a white noon, the long night.
    {"palette_4_1", {255, 215, .055, .27, .68}, {258, 220, .045, .28, .63},
     {268, 225, .048, .15, .55}, {262, 212, .040, .18, .56}, {10, 45, .135, .14, .80},
     {255, .022}, {215, .012}, {1, 0, 2, 3}},
    {"palette_4_2", {285, 250, .090, .10, .45}, {278, 222, .070, .14, .46},
     {282, 240, .052, .12, .50}, {278, 225, .055, .11, .42}, {340, 40, .110, .15, .89},
     {280, .032}, {225, .018}, {1, 2, 0, 3}},
    // World 5, the volcanoes: embers by night, ash by day.
    {"palette_5_1", {325, 38, .120, .12, .52}, {335, 18, .075, .14, .42},
     {310, 30, .036, .12, .46}, {320, 25, .040, .10, .35}, {262, 200, .075, .16, .91},
     {340, .026}, {50, .026}, {2, 0, 1, 3}},
    {"palette_5_2", {70, 85, .026, .28, .64}, {45, 70, .026, .25, .55},
     {330, 45, .024, .13, .49}, {10, 50, .030, .12, .41}, {345, 25, .150, .14, .78},
     {40, .012}, {80, .014}, {0, 1, 2, 3}},
    // World 6, one dark land under seven moons.
    {"palette_6_1", {345, 20, .120, .12, .52}, {335, 10, .070, .14, .42},
     {300, 340, .036, .12, .47}, {290, 330, .036, .10, .34}, {225, 180, .090, .15, .90},
     {330, .024}, {15, .022}, {1, 0, 2, 3}},
    {"palette_6_2", {20, 75, .095, .13, .56}, {10, 60, .065, .15, .45},
     {310, 20, .036, .12, .47}, {300, 10, .036, .10, .34}, {275, 215, .090, .15, .90},
     {20, .018}, {75, .026}, {2, 0, 1, 3}},
    {"palette_6_3", {170, 118, .085, .13, .55}, {180, 130, .058, .15, .45},
     {275, 200, .032, .12, .47}, {265, 190, .034, .10, .34}, {330, 20, .120, .15, .86},
     {175, .018}, {115, .022}, {2, 0, 1, 3}},
    {"palette_6_4", {235, 185, .080, .12, .54}, {240, 195, .056, .15, .44},
     {282, 235, .036, .12, .47}, {272, 225, .036, .10, .34}, {5, 65, .115, .15, .88},
     {235, .022}, {185, .022}, {0, 1, 2, 3}},
    {"palette_6_5", {275, 245, .115, .12, .53}, {275, 245, .075, .15, .44},
     {290, 260, .036, .12, .47}, {282, 250, .038, .10, .34}, {40, 90, .110, .15, .90},
     {270, .028}, {240, .018}, {2, 0, 1, 3}},
    {"palette_6_6", {292, 318, .135, .12, .52}, {294, 315, .085, .15, .43},
     {290, 310, .038, .12, .47}, {285, 300, .040, .10, .34}, {95, 125, .110, .15, .91},
     {295, .028}, {320, .020}, {1, 2, 0, 3}},
    {"palette_6_7", {300, 60, .022, .15, .60}, {290, 30, .020, .17, .48},
     {285, 330, .016, .12, .47}, {280, 320, .018, .10, .35}, {350, 35, .130, .15, .84},
     {290, .010}, {70, .012}, {0, 1, 2, 3}},
    // World 7, above the clouds: sunrise and moonlight.
    {"palette_7_1", {262, 62, .090, .28, .70}, {305, 55, .065, .30, .68},
     {270, 20, .046, .14, .53}, {275, 5, .045, .16, .50}, {250, 200, .100, .14, .80},
     {280, .018}, {65, .026}, {3, 0, 2, 1}},
    {"palette_7_2", {272, 228, .065, .13, .48}, {275, 232, .050, .18, .52},
     {280, 235, .040, .13, .49}, {278, 235, .038, .12, .42}, {15, 60, .110, .15, .88},
     {270, .030}, {225, .016}, {0, 1, 2, 3}},
};
// clang-format on
constexpr double RADIANS_PER_DEGREE = std::numbers::pi / 180;

// A colour by its lightness `l` and two axes that cross at grey. The angle of (a, b) is the hue
// and its distance from zero the strength, so scaling both by the same factor changes only how
// colourful it is.
struct Lab {
    double l, a, b;
};

// Converts a colour from the perceptual space of the ramps to RGB. False if no screen can show it.
bool toRgb(Lab c, double (&rgb)[3]) {
    // The three cubes undo the cube root of the perceptual space (Oklab). The bases may be
    // negative for strong colours, which `pow` allows because the exponent is a whole number.
    double l = std::pow(c.l + 0.3963377774 * c.a + 0.2158037573 * c.b, 3);
    double m = std::pow(c.l - 0.1055613458 * c.a - 0.0638541728 * c.b, 3);
    double s = std::pow(c.l - 0.0894841775 * c.a - 1.2914855480 * c.b, 3);
    // These are linear amounts of red, green and blue. They may lie outside 0 to 1, and that is
    // how a colour no screen can show is recognised.
    double linear[3] = {4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
                        -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
                        -0.0041960863 * l - 0.7034186147 * m + 1.7076147010 * s};
    bool fits = true;
    for (int i = 0; i < 3; ++i) {
        // The small margin keeps rounding errors from rejecting colours right at the edge, such as
        // a full red.
        fits &= linear[i] > -0.0005 && linear[i] < 1.0005;
        // Clamping gives usable values even if the result is false. `screen` relies on this when
        // it stops trying, and the power below needs a value that isn't negative.
        double v = std::clamp(linear[i], 0.0, 1.0);
        // The curve of sRGB: a straight line for the darkest values, a power for the rest.
        rgb[i] = v <= 0.0031308 ? 12.92 * v : 1.055 * std::pow(v, 1 / 2.4) - 0.055;
    }
    return fits;
}

// Each try takes 4 percent off the strength, so a colour of strength 0.2 falls below 0.002 after
// 113 steps at the latest and the loop ends. `toRgb` stands first in the condition, so `rgb` is
// filled even if the colour is grey from the start.
Rgb screen(Lab c) {
    double rgb[3];
    // A colour that no screen can show becomes paler, but keeps its hue.
    while (!toRgb(c, rgb) && std::hypot(c.a, c.b) > 0.002) c.a *= 0.96, c.b *= 0.96;
    // The limits are long because `lround` returns long and `clamp` wants one type for all three.
    auto byte = [&](int i) { return uint8_t(std::clamp(std::lround(rgb[i] * 255), 2l, 253l)); };
    return {byte(0), byte(1), byte(2)}; // never pure black or white: such a cell would count as empty
}
} // namespace

// Fills the cells of one material, from its first column to the right, dark to light. `tint`
// scales the light of the mood: 0 leaves the ramp as it is, 1 adds the full light. The material
// needs at least two tones, since the position on the ramp is divided by their number less one.
void Palette::lay(Material material, const Ramp& ramp, const Mood& mood, double tint) {
    // Takes the short way round the circle of hues, at most 180 degrees. WALL goes from 300 to 30:
    // the difference of -270 becomes 90, so the hue climbs through 360 and not back through green.
    double turn = std::remainder(ramp.toHue - ramp.fromHue, 360);
    for (int tone = 0; tone < material.tones; ++tone) {
        // Runs from exactly 0 in the first tone to exactly 1 in the last, so both ends of the ramp
        // appear whatever the number of tones.
        double t = double(tone) / (material.tones - 1);
        // The exponent below 1 lifts the middle a little: halfway, PLATE has light .556 instead of
        // .535.
        double light = std::lerp(ramp.dark, ramp.light, std::pow(t, 0.92));
        double hue = (ramp.fromHue + turn * t) * RADIANS_PER_DEGREE;
        // The middle tones are the most colourful. The factor is about 0.65 in the darkest tone, 1
        // just below the middle and 0.59 in the lightest, so shadows and highlights come out
        // paler.
        double strength =
            ramp.strength * (0.45 + 0.55 * std::sin(std::numbers::pi * std::min(1.0, 0.12 + t * 0.8)));
        Lab c{light, std::cos(hue) * strength, std::sin(hue) * strength};
        // The darkest tone gets only the shade of the mood, the lightest only its sun, and those
        // between get a share of both. The light is added to the two colour axes and leaves the
        // lightness alone, so a tint can't change the contrast of a ramp until `screen` has to
        // clamp it.
        for (auto [falls, share] : {std::pair{mood.shade, 1 - t}, {mood.sun, t}}) {
            c.a += std::cos(falls.hue * RADIANS_PER_DEGREE) * falls.strength * share * tint;
            c.b += std::sin(falls.hue * RADIANS_PER_DEGREE) * falls.strength * share * tint;
        }
        cells[material.row][material.first + tone] = screen(c);
    }
}

// Cells start out black, and only the tones of the materials laid here get a colour. The order of
// the calls doesn't matter as long as no two materials share a cell.
Palette::Palette(const Mood& mood) {
    for (const Own& own : OWN) // the world tints the interface less, and moss more
        lay(own.material, own.ramp, mood, own.material.row == PANEL.row ? 0.5 : own.material == MOSS ? 3 : 1);
    // The material belongs to the player, the ramp to the mood: with players {1, 0, 2, 3} the
    // first player's cells turn green and the second's red. The weak tint keeps the four colours
    // apart in every world.
    for (int i = 0; i < 4; ++i) lay(PLAYER[i], PLAYERS[mood.players[size_t(i)]], mood, 0.4);
    // The ramps of the world already hold its colours, so the light of the mood isn't added again.
    lay(SKY, mood.sky, mood, 0);
    lay(HAZE, mood.haze, mood, 0);
    lay(ROCK, mood.rock, mood, 0);
    lay(EARTH, mood.earth, mood, 0);
    // Hide comes from the mood too, but takes half of its light so that monsters sit in the scene.
    lay(HIDE, mood.hide, mood, 0.5);
}

std::span<const Mood> moods() { return MOODS; }

// Compares whole names and returns null if none fits, so callers must check. A pointer into the
// table needs no owner.
const Mood* findMood(std::string_view id) {
    for (const Mood& mood : MOODS)
        if (mood.id == id) return &mood;
    return nullptr;
}
