// The dark land under seven moons: needles of stone, a broken stone ring, and glowing marks.
#include "content/worlds/Land.h"
using namespace land;

namespace {
// Draws the dark land from single pixels and from slabs. needles() gives the first needle of a row
// that covers a pixel, and the recipe asks it before the land behind. craters() gives no pixel,
// only an amount of light that the near picture adds to its soil. stones() and crystals() put
// slabs on the Drawing before the land is filled in. The ring of the landmark is worked out in the
// recipe itself, from angle and distance.
struct Needles {
    Material material;
    double light, low, high; // low, high: pixels above the layer's foot
    // Scales the half width, the lean and the roughness together.
    double thick;
};

// Needles of stone, with a thin waist and a heavy head.
Pixel needles(const Needles& all, const std::vector<Stand>& row, int x, int y, int height) {
    for (const Stand& one : row) {
        double high = all.low + one.size * (all.high - all.low), up = height - y, share = up / high,
               u = from(one.x, x);
        // Must come before the root below, which would get a negative number above the tip.
        if (share > 1) continue;
        // The last factor is 1.72 at the foot, about 0.69 at a share of 0.6, where the cosine is
        // lowest, and 0.78 at the tip. That is the waist below the head.
        double half = all.thick * (0.55 + one.size * 0.6) *
                      (0.62 + 0.5 * std::cos(share * 5.2) * (0.4 + share * 0.3) + (1 - share) * 0.9);
        half += (noise(one.number, up / 5, 601) - 0.5) * all.thick * 0.5;
        // Works on the last 7 pixels only: 1.75 pixels below the tip the needle has half its
        // width.
        half *= std::sqrt(std::min(1.0, (1 - share) * high / 7)); // the top is round
        // The middle line sways with the height, and the number gives each needle another start.
        double lean = std::sin(up / 26 + one.number) * all.thick * 0.22;
        if (std::abs(u - lean) > half) continue;
        // side runs from -1 on the left to 1 on the right. Using it in the ledges tilts them a
        // little, so they do not look like flat stripes.
        double side = (u - lean) / half, ledge = noise(one.number, (up + side * 2) / 4, 602);
        double light = all.light + 0.06 - side * 0.17 + (ledge - 0.5) * 0.2 - share * 0.04;
        if (side < -0.72) light += 0.1;
        return lit(all.material, light, x, y);
    }
    return {};
}

// Standing stones, each with a row of marks.
void stones(Drawing& d) {
    d.outlined = false;
    for (const Stand& stone : row(15, 621, 0.9)) {
        double high = 20 + stone.size * 34, half = 4 + stone.size * 4,
               lean = (grain(stone.number, 1, 622) - 0.5) * 12, foot = d.height - 10;
        if (stone.x < 30 || stone.x > WIDTH - 30) continue;
        double x = stone.x, top = foot - high;
        // The left corner of the top is 3 pixels lower, so the stone looks broken. Only the top is
        // moved by the lean.
        d.slab({{x - half * 0.8 + lean, top + 3},
                {x + half * 0.5 + lean, top},
                {x + half, foot},
                {x - half, foot}},
               2, 1.6, {EARTH, -0.02}, {-0.3, -0.2, 1});
        for (int mark = 0; mark < 3 + stone.number % 3; ++mark) {
            double share = 0.82 - mark * 0.14;
            // The same share moves the mark up and sideways, so the row follows the leaning stone.
            int at = int(x + lean * share), down = int(foot - high * share);
            if (grain(stone.number, mark, 623) < 0.25) continue; // this mark no longer glows
            // The second dot is one row lower, on the left for even marks and on the right for odd
            // ones.
            d.dot(at, down, PORTAL, 5), d.dot(at - 1 + mark % 2 * 2, down + 1, PORTAL, 4);
        }
    }
}

// A pit with a raised rim, seen from the side.
double craters(double x, double y) {
    static const auto PITS = row(17, 631, 1);
    double light = 0;
    for (const Stand& pit : PITS) {
        // Distances in units of the pit's half width, five times flatter downwards: a half of 20
        // gives an edge 4 rows below the middle. The middles lie on rows 78, 83, 88 and 93.
        double half = 12 + pit.size * 22, u = from(pit.x, x) / half,
               v = (y - 78 - pit.number % 4 * 5) / (half * 0.2), far = std::hypot(u, v);
        // The upper part of the hollow is dark and the lower rim is the brightest. Light from pits
        // that overlap adds up.
        if (far < 1)
            light += v < -0.2 ? -0.16 : 0.04;
        else if (far < 1.22)
            light += v < 0 ? 0.06 : 0.14;
    }
    return light;
}

void crystals(Drawing& d, int count, int seed, double foot, double size) {
    d.outlined = false;
    for (const Stand& bunch : row(count, seed, 1))
        for (int i = 0; i < 3; ++i) {
            // The outer two lean away from the middle one. With size 7 a crystal reaches less than
            // 6 pixels sideways, so the clamp to 12 keeps the bunch inside the picture.
            double high = size * (0.5 + grain(bunch.number, i, seed + 1) * 0.6), lean = (i - 1) * high * 0.4,
                   x = std::clamp(bunch.x, 12.0, WIDTH - 12.0) + (i - 1) * 1.6;
            d.slab({{x - 1.4, foot},
                    {x + lean - 1, foot - high * 0.8},
                    {x + lean, foot - high},
                    {x + lean + 1.2, foot - high * 0.7},
                    {x + 1.4, foot}},
                   2 - i * 0.2, 0.8, {CRYSTAL, -0.30}, {-0.3, -0.3, 1});
        }
}

const Recipe RECIPE([](Album& album) {
    layer(album, "far", 180, [](int x, int y) {
        static const auto BACK = row(30, 611, 1), FRONT = row(19, 612, 1);
        if (Pixel seen = needles({HAZE, 0.44, 24, 108, 9}, FRONT, x, y, 180); seen.alpha) return seen;
        if (Pixel seen = needles({HAZE, 0.64, 40, 166, 10}, BACK, x, y, 180); seen.alpha) return seen;
        double edge = 156 - wave(x, 6, 613) * 22;
        return y < edge ? Pixel{} : lit(HAZE, 0.5, x, y);
    });
    album.picture("landmark", 420, 140, [](Drawing& d) {
        d.fill([](int x, int y) { // blocks of stone that fit together
            // The full circle is 22 stones, numbered from -11. v counts downwards, so negative
            // numbers are the upper half.
            double u = x - 210.0, v = y - 84.0, far = std::hypot(u, v),
                   turn = std::atan2(v, u) * 11 / std::numbers::pi;
            double piece = turn - std::floor(turn);
            int number = int(std::floor(turn));
            // This opens a gap at the upper right of the ring.
            bool fallen = number == -4 || number == -5 || number == -3; // these stones lie on the ground
            if (fallen || far < 56 + grain(number, 1, 641) * 3 || far > 78 + grain(number, 2, 641) * 4) {
                // Negative inside the rubble, which is at most 15 high around x = 328, to the
                // right of the ring. Elsewhere its height is 0, and since y stays below 140
                // nothing is drawn.
                double heap =
                    140 - y - std::max(0.0, 15 - std::abs(u - 118) * 0.5 - noise(x / 7.0, 1, 642) * 7);
                return heap < 0 ? lit(HAZE, 0.2 + noise(x / 6.0, y / 4.0, 643) * 0.24, x, y) : Pixel{};
            }
            if (piece < 0.05) return lit(HAZE, 0.02, x, y);
            // A hollow diamond in the middle of each stone. At a radius of 67 a stone is about 19
            // pixels long, so the factor puts both distances in pixels.
            double mark = std::abs(far - 67) + std::abs(piece - 0.5) * 19;
            // Tested after the joints and before the stone, so the mark replaces the stone's
            // light.
            if (mark < 4.4 && mark > 1.8) return pixel(PORTAL, number % 3 ? 4 : 2);
            double light = 0.26 - (u + v) / 78 * 0.10 +
                           (far > 76   ? 0.12
                            : far < 60 ? -0.1
                                       : 0) +
                           (noise(x / 5.0, y / 5.0, 644) - 0.5) * 0.12;
            return lit(HAZE, light, x, y);
        });
    });
    layer(album, "middle", 140, [](int x, int y) {
        static const auto ROW = row(23, 651, 1);
        double edge = 112 - wave(x, 8, 652) * 24 - wave(x, 44, 653) * 4;
        // Needles come before the land, so their feet stand in front of its edge.
        if (Pixel seen = needles({HAZE, 0.16, 30, 92, 8}, ROW, x, y, 140); seen.alpha) return seen;
        return y < edge ? Pixel{} : lit(HAZE, 0.18 + (y < edge + 1.5 ? 0.16 : 0), x, y);
    });
    album.picture("near", WIDTH, 100, [](Drawing& d) {
        stones(d);
        d.fill([](int x, int y) {
            double edge = 76 - wave(x, 7, 661) * 10;
            return y < edge ? Pixel{} : lit(EARTH, 0.34 + craters(x, y) + (y < edge + 1.5 ? 0.2 : 0), x, y);
        });
    });
    album.picture("ground", WIDTH, 40, [](Drawing& d) {
        // The feet are on row 9, and the tallest crystal, 7.7 pixels, still ends below row 1.
        crystals(d, 13, 671, 9, 7);
        d.fill([](int x, int y) { return ground({EARTH, EARTH, 5, 0.1, 4, 1}, x, y); });
    });
});
} // namespace
