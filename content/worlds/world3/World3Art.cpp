// The fens: mushrooms as high as towers in still water.
#include "content/worlds/Land.h"
using namespace land;

namespace {
// Builds the five pictures of the fens, mostly by working out what is seen at each pixel.
// mushroom() answers for one mushroom, and grove() takes the first answer with alpha from a row of
// them. The recipe tries things from front to back and returns an empty pixel where nothing
// stands, so the order of the tests decides what covers what. Reeds and the small glowing
// mushrooms on the ground are set dot by dot instead.
struct Grove {
    Material material;
    double light, low, high; // low, high: height in pixels
    double spots;            // brightness of the spots on their caps
};

// The pixel of a mushroom: stem, gills and cap.
Pixel mushroom(const Grove& grove, const Stand& one, double u, double v, int x, int y) {
    // A size of 0.62 in the landmark gives 34 + 0.62 * 74, about 80 pixels. cap is half the cap's
    // width and grows with the height.
    double high = grove.low + one.size * (grove.high - grove.low),
           cap = high * (0.34 + grain(one.number, 4, 301) * 0.2);
    // The stem follows the square of its height, so it leaves the ground upright and reaches the
    // full bend just where the cap sits.
    double bend = (grain(one.number, 5, 302) - 0.5) * high * 0.4, share = v / high;
    double stem = u - bend * share * share, dome = u - bend, up = v - high;
    // The root is taken even beyond the cap's edge, where 1 - arc * arc is negative, hence the
    // max. With a cap of 40 the roof is 24.8 above the stem's end in the middle, and the brim
    // hangs 6.4 below it at the edges.
    double arc = dome / cap, roof = cap * 0.62 * std::sqrt(std::max(0.0, 1 - arc * arc)),
           brim = -cap * 0.16 * arc * arc;
    if (std::abs(arc) < 1 && up > brim && up < roof) {
        double steep = up / (cap * 0.62), light = grove.light + 0.06 + steep * 0.22 - arc * 0.20;
        double marks = noise(dome / (cap * 0.2), up / (cap * 0.15) + one.number * 7, 303);
        // Spots return early and so stay without the bright line along the roof.
        if (marks > 0.68) return lit(grove.material, light + grove.spots, x, y);
        if (up > roof - 1.4) light += 0.14;
        return lit(grove.material, light, x, y);
    }
    // The band of gills is 0.13 of cap deep in the middle and thins out towards the edges.
    if (std::abs(arc) < 0.92 && up <= brim && up > brim - cap * 0.13 * (1 - arc * arc)) // gills
        return lit(grove.material, grove.light - 0.16 + (std::sin(arc * 22) > 0.3 ? 0.12 : 0), x, y);
    double thick = cap * (0.10 + 0.10 * (1 - share) * (1 - share));
    // Tested last, so cap and gills cover the stem. Its half width shrinks from 0.20 of cap at the
    // foot to 0.10 at the top.
    if (up < 0 && v > 0 && std::abs(stem) < thick) {
        bool skirt = std::abs(share - 0.72) < 0.025;
        return lit(grove.material,
                   grove.light + 0.02 - stem / thick * 0.13 + (skirt ? 0.12 : 0) - share * 0.08, x, y);
    }
    return {};
}

Pixel grove(const Grove& all, const std::vector<Stand>& row, int x, int y, int foot) {
    // Earlier entries hide later ones. foot - y turns rows, which count downwards, into height
    // above the foot.
    for (const Stand& one : row)
        if (Pixel seen = mushroom(all, one, from(one.x, x), foot - y, x, y); seen.alpha) return seen;
    return {};
}

// Still water that reflects the sky in stripes.
Pixel water(int x, int y, int shore, double light) {
    double stripe = wave(x, y * 3.0, 26, 4, 311), depth = y - shore;
    // With a whole-numbered shore the depths 0 and 1 pass, so the waterline is two rows thick.
    if (depth < 1.2) return pixel(SKY, 6);
    return lit(SKY, light + (stripe > 0.62 ? 0.22 : stripe < 0.3 ? -0.10 : 0) - depth * 0.006, x, y);
}

// Reeds with heavy heads.
void reeds(Drawing& d, int count, int seed, int low, int high, Material material, int tone) {
    for (const Stand& tuft : row(count, seed, 1))
        for (int stem = 0; stem < 3 + tuft.number % 4; ++stem) {
            double length = low + grain(tuft.number, stem, seed + 1) * (high - low),
                   lean = (grain(stem, tuft.number, seed + 2) - 0.5) * 0.5;
            int foot = d.height - 8 - tuft.number % 7;
            for (int up = 0; up < length; ++up) {
                // WIDTH is added first because % keeps a minus sign, and a stem near the left edge
                // can lean out past column 0.
                int x = int(tuft.x + stem * 3 + lean * up * up / length + WIDTH) % WIDTH;
                // On even stems only. For a length of 30 the head covers the steps 24 to 28.
                bool head = stem % 2 == 0 && up > length - 7 && up < length - 1;
                d.dot(x, foot - up, material, tone + head);
                if (head) d.dot((x + 1) % WIDTH, foot - up, material, tone);
            }
        }
}

const Recipe RECIPE([](Album& album) {
    layer(album, "far", 180, [](int x, int y) {
        // Static, because this function runs for each pixel and the rows need to be made only
        // once.
        static const auto BACK = row(13, 321), FRONT = row(8, 322);
        if (Pixel seen = grove({HAZE, 0.52, 50, 105, 0.1}, FRONT, x, y, 172); seen.alpha) return seen;
        if (Pixel seen = grove({HAZE, 0.72, 60, 140, 0.06}, BACK, x, y, 172); seen.alpha) return seen;
        double bank = 148 - wave(x, 7, 323) * 26 - wave(x, 31, 324) * 6;
        return y < bank ? Pixel{} : lit(HAZE, 0.56 + (y - bank) / 180, x, y);
    });
    album.picture("landmark", 420, 140, [](Drawing& d) {
        d.fill([](int x, int y) {
            const Stand GIANTS[] = {
                {196, 1, 3}, {104, 0.62, 8}, {292, 0.48, 5}, {250, 0.16, 12}, {60, 0.1, 4}};
            // Counts backwards, so the small ones at the end of the list stand in front of the big
            // one.
            for (int i = 4; i >= 0; --i)
                if (Pixel seen =
                        mushroom({HAZE, 0.34, 34, 108, 0.26}, GIANTS[i], x - GIANTS[i].x, 140 - y, x, y);
                    seen.alpha)
                    return seen;
            return Pixel{};
        });
    });
    layer(album, "middle", 140, [](int x, int y) {
        static const auto ROW = row(15, 331);
        int shore = 98 + int(wave(x, 5, 333) * 9);
        // The foot is two rows below the shore, so the stems cover the waterline and stand in the
        // water.
        if (Pixel seen = grove({HAZE, 0.20, 18, 62, 0.2}, ROW, x, y, shore + 2); seen.alpha) return seen;
        double bank = shore - 5 - wave(x, 24, 334) * 11;
        if (y < bank) return Pixel{};
        return y < shore ? lit(HAZE, 0.14 + (y < bank + 1.5 ? 0.14 : 0), x, y) : water(x, y, shore, 0.30);
    });
    album.picture("near", WIDTH, 100, [](Drawing& d) {
        static const auto ROW = row(19, 341);
        reeds(d, 34, 345, 18, 44, EARTH, 2);
        d.fill([](int x, int y) {
            double bank = 80 - wave(x, 9, 342) * 20 - wave(x, 60, 343) * 4;
            // Three rows below the bank's edge, so the stems stand in the earth and not on its
            // brink.
            if (Pixel seen = grove({EARTH, 0.42, 8, 26, 0.26}, ROW, x, y, int(bank) + 3); seen.alpha)
                return seen;
            if (y < bank) return Pixel{};
            double clump = wave(x, y, 120, 7, 344);
            return lit(EARTH, 0.32 + (clump - 0.5) * 0.24 + (y < bank + 1.5 ? 0.2 : 0), x, y);
        });
    });
    album.picture("ground", WIDTH, 40, [](Drawing& d) {
        d.fill([](int x, int y) { return ground({MOSS, EARTH, 4, 0.52, 9, 0.85}, x, y); });
        for (const Stand& one : row(40, 351, 1)) { // small ones glow in the grass
            // x is at most WIDTH - 5, which leaves room for a cap three dots wide. The tallest has
            // its tip on row 3.
            int x = int(one.x) % (WIDTH - 4), foot = 8, high = 2 + one.number % 3;
            for (int up = 0; up < high; ++up) d.dot(x + 1, foot - up, BONE, 3);
            for (int i = 0; i < 3; ++i) d.dot(x + i, foot - high, BEACON, i == 0 ? 5 : 4);
            d.dot(x + 1, foot - high - 1, BEACON, 6);
        }
    });
});
} // namespace
