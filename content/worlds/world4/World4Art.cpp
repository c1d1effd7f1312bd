// The land of ice: high peaks, shards of a frozen sea, and snow.
#include "content/worlds/Land.h"
using namespace land;

namespace {
// Draws the ice land in two ways. peaks() and drifts() answer for a single pixel and return an
// empty one where they have nothing, so the recipe asks the front row or drift first and falls
// through to the one behind. shard() instead puts whole slabs of ice on a Drawing, for the
// landmark and for the blocks in the middle. The ground lays snow and icicles over the soil by
// testing from the top down.
struct Range {
    double light, low, high; // low, high: shares of the layer's height
    // Half width gained per row below the summit: 0.85 gives 17 pixels after 20 rows.
    double steep;
};

// Mountains. One edge runs down from each summit between the lit side and the dark one; smaller edges break
// up both sides.
Pixel peaks(const Range& range, const std::vector<Stand>& all, int x, int y, int height) {
    for (const Stand& peak : all) {
        double high = height * (range.low + peak.size * (range.high - range.low)), down = y - (height - high),
               u = from(peak.x, x);
        if (down < 0) continue;
        // Moves both outlines sideways together. It grows in over 16 rows, so that the summit
        // stays a point.
        double jag = (noise(peak.number, down / 7, 401) - 0.5) * 9 * std::min(1.0, down / 16);
        // The foot spreads. With high 90 and steep 0.85, row 60 has 51 + 15 * 0.5 = 58.5 pixels.
        double half = down * range.steep + std::max(0.0, down - high * 0.5) * 0.5;
        if (u < -half * 0.95 + jag || u > half * 1.1 + jag) continue;
        // A broken line with a random corner each "every" rows. Row 20 with every 13 lies 0.54 of
        // the way from corner 1 to corner 2. Neighbouring pieces share a corner, so the line never
        // jumps.
        auto zigzag = [&](double every, int seed) {
            double at = down / every, first = std::floor(at);
            auto corner = [&](double i) { return grain(int(i), peak.number, seed) - 0.5; };
            return std::lerp(corner(first), corner(first + 1), at - first);
        };
        // The edge starts at the summit, swings more over the first 12 rows, and drifts to the
        // right by 0.12 per row.
        double edge = zigzag(13, 402) * 16 * std::min(1.0, down / 12) + down * 0.12;
        bool shaded = u > edge;
        double part = shaded ? (u - edge) / (half * 1.1) : (edge - u) / half;
        double face = std::floor(part * 3.2 + zigzag(17, shaded ? 403 : 404) * 1.6);
        // Neighbouring faces differ in light by 0.10. Odd negative numbers count as odd too, since
        // % gives -1 for them.
        double light =
            range.light + (shaded ? -0.20 : 0.16) + (int(face) % 2 ? 0.08 : -0.02) + down / height * 0.10;
        if (shaded && u < edge + 1.5) light -= 0.05;
        // Bare rock without snow.
        bool rock = down > high * 0.34 && noise(u / 5, down / 13 + peak.number, 405) > 0.69;
        return lit(HAZE, light - (rock ? 0.16 : 0), x, y);
    }
    return {};
}

void shard(Drawing& d, double x, double high, double wide, double lean, double bright) {
    double foot = d.height + 4, top = foot - high, tip = x + lean * high;
    // Where the two slabs meet at the foot, a little right of the middle. The shoulder is a fifth
    // of the way down.
    double ridge = x + wide * 0.1, shoulder = top + high * 0.2;
    Vec3 left{tip - wide * 0.55, shoulder + 5, 0}, right{tip + wide * 0.5, shoulder, 0};
    // The lit slab and the dark one share the tip, the point below it and the foot of the ridge,
    // so no gap opens between them. Both lists run clockwise on the screen. Move a shared point in
    // both.
    d.slab({{tip, top}, {tip + wide * 0.08, shoulder + 8}, {ridge, foot}, {x - wide, foot}, left}, high / 9,
           0.6, {HAZE, bright + 0.26, 0.3}, {-0.5, -0.4, 1});
    d.slab({{tip, top}, right, {x + wide, foot}, {ridge, foot}, {tip + wide * 0.08, shoulder + 8}}, high / 9,
           0.6, {HAZE, bright - 0.12}, {0.6, 0.1, 1});
}

// Snow in long drifts, blue below their rims.
Pixel drifts(Material material, double light, double top, double swing, int seed, int x, int y) {
    // top is the lowest the rim can be, as the waves are taken away from it.
    double edge = top - wave(x, 7, seed) * swing - wave(x, 19, seed + 1) * swing * 0.3;
    if (y < edge) return {};
    // Positive where the drift rises to the right, and then it darkens the snow.
    double slope = (wave(x + 6, 7, seed) - wave(x - 6, 7, seed)) * swing * 0.09, down = y - edge;
    double crust = wave(x + down * 2.2, y, 12, 8, seed + 2);
    // Below the rim the extra light fades, reaches 0 after 20 rows and then turns into shade.
    return lit(material,
               light - slope + (down < 1.6 ? 0.24 : 0.14 - down * 0.007) + (crust > 0.66 ? 0.08 : 0), x, y);
}

const Recipe RECIPE([](Album& album) {
    layer(album, "far", 180, [](int x, int y) {
        static const auto BACK = row(10, 411, 0.9), FRONT = row(14, 412, 0.9);
        // The front range is darker and lower than the back one: size 1 gives 90 pixels here and
        // about 173 behind, so the far summits show above it.
        if (Pixel seen = peaks({0.50, 0.2, 0.5, 0.85}, FRONT, x, y, 180); seen.alpha) return seen;
        return peaks({0.66, 0.45, 0.96, 0.62}, BACK, x, y, 180);
    });
    album.picture("landmark", 420, 140, [](Drawing& d) {
        d.outlined = false, d.dither = 0.3;
        // The further a shard is from the middle, the more it leans outwards, so they open like a
        // fan.
        const struct {
            double x, high, wide, lean;
        } SHARDS[] = {{120, 70, 13, -0.30}, {300, 76, 15, 0.36},  {158, 104, 16, -0.16},
                      {258, 98, 17, 0.20},  {206, 134, 21, 0.03}, {88, 38, 10, -0.46},
                      {338, 42, 11, 0.5},   {232, 56, 12, 0.1},   {180, 48, 12, -0.1}};
        for (auto& s : SHARDS) shard(d, s.x, s.high, s.wide, s.lean, -0.14);
    });
    album.picture("middle", WIDTH, 140, [](Drawing& d) { // blocks of ice that are pushed over each other
        d.outlined = false;
        for (const Stand& block : row(34, 421, 1)) {
            double size = 9 + block.size * 20, lean = (grain(block.number, 1, 422) - 0.5) * 0.9;
            // shard() does not carry anything over to the other end of the picture, so blocks near
            // the ends are left out.
            if (block.x > 40 && block.x < WIDTH - 40)
                shard(d, block.x, 34 + size * 1.7, size * 0.55, lean, -0.30);
        }
        d.fill([](int x, int y) { return drifts(HAZE, 0.34, 118, 20, 423, x, y); });
    });
    layer(album, "near", 100, [](int x, int y) {
        if (Pixel front = drifts(EARTH, 0.56, 84, 26, 431, x, y); front.alpha) return front;
        return drifts(EARTH, 0.40, 66, 38, 434, x, y);
    });
    layer(album, "ground", 40, [](int x, int y) { // a layer of snow, with icicles in the soil below
        double edge = 7 + wave(x, 30, 81) * 2, depth = 6 + wave(x, 50, 441) * 4, icicle = wave(x, 230, 442);
        // An icicle grows from nothing at 0.62, so the snow's lower edge has no step. At 0.9 it
        // adds about 9.5 rows.
        if (icicle > 0.62) depth += (icicle - 0.62) * 34;
        if (y < edge) return Pixel{};
        if (y < edge + depth) return pixel(EARTH, y < edge + 1.5 ? 7 : y < edge + depth * 0.6 ? 6 : 5);
        Pixel soil = ground({EARTH, EARTH, 3, 0, 1, 1}, x, y);
        // Makes the soil two tones darker, but not below the material's second column. The
        // subtraction is done in int, so it cannot wrap round before max sees it.
        soil.column = uint8_t(std::max(EARTH.first + 1, soil.column - 2));
        return soil;
    });
});
} // namespace
