// The volcanoes: three active ones with smoke, columns of old lava, and a cracked, glowing crust.
#include "content/worlds/Land.h"
using namespace land;

namespace {
// Paints the volcanic land, where fire is always decided before the rock around it. volcanoes()
// asks streams() how near the lava is, and the near and ground pictures ask crack() in the same
// way, each comparing the answer with a small limit. columns() finds the column from x alone and
// then shades it by its share of the width. trunks() is the exception and draws whole capsules.
// Empty pixels mark the places where nothing stands.
struct Volcano {
    // throat is half the crater's width. The volcano's foot is at the bottom of the layer.
    double x, high, throat; // in pixels
    int number;
};
// The first one that covers a pixel wins, so the order here is also the order from front to back.
constexpr Volcano VOLCANOES[] = {
    {560, 158, 15, 1}, {1010, 136, 12, 2}, {210, 118, 10, 3}}; // the places where smoke rises

// Streams of lava, which divide on their way down.
double streams(const Volcano& v, double u, double down) {
    // Far above the limit of 0.4 in volcanoes(), so a place below the end of all streams stays
    // rock.
    double nearest = 99;
    for (int i = 0; i < 3; ++i) {
        // The three streams start at -0.6, 0 and 0.6 of the throat. The outer two move away from
        // the middle by 0.52 per row, and the wandering grows in over 14 rows.
        double start = (i - 1) * v.throat * 0.6,
               way = start + (i - 1) * down * 0.52 +
                     (noise(i + v.number * 5, down / 11, 501) - 0.5) * 13 * std::min(1.0, down / 14);
        double length = 50 + grain(i, v.number, 502) * 75;
        // The distance to the stream's border, negative inside. The half width shrinks from 1.5 to
        // 0.5: halfway down it is 1, so a pixel 0.4 from the middle gives -0.6.
        if (down < length) nearest = std::min(nearest, std::abs(u - way) - (1.5 - down / length));
    }
    return nearest;
}

Pixel volcanoes(int x, int y, int height) {
    for (const Volcano& v : VOLCANOES) {
        double down = y - (height - v.high), u = from(v.x, x);
        // The flanks grow flatter downwards: a throat of 15 gives 15 + 31 + 15.5 = 61.5 after 50
        // rows. The rim hollows out the summit, deepest in the middle, with a ragged line.
        double half = v.throat + down * 0.62 + down * down * 0.0062,
               rim = std::abs(u) < v.throat
                         ? 4 - std::abs(u) * 3.0 / v.throat + grain(int(u / 3), v.number, 503) * 2
                         : 0;
        if (down < rim || std::abs(u) > half) continue;
        if (double fire = streams(v, u, down); fire < 0.4 && down > 2)
            return pixel(FIRE, fire < -0.6 ? 5 : down < 40 ? 4 : 3);
        // The crater's edge glows for two rows below the hollow.
        if (std::abs(u) < v.throat && down < rim + 2) return pixel(FIRE, 5);
        // Dividing by half makes the gullies spread with the flank. The difference between two
        // places 2 pixels apart gives their light and shade. Adding 40 keeps the first coordinate
        // between 31 and about 49.
        double gully = noise(u / half * 9 + 40, down / 60 + v.number * 3, 504) - 0.5,
               next = noise((u + 2) / half * 9 + 40, down / 60 + v.number * 3, 504) - 0.5;
        double warm = std::max(0.0, 1 - down / 34) * 0.20;
        return lit(HAZE, 0.42 - u / half * 0.14 + (next - gully) * 1.6 + warm + down / height * 0.12, x, y);
    }
    // Low hills fill the gaps between the volcanoes.
    double edge = height - 26 - wave(x, 9, 505) * 30 - wave(x, 40, 506) * 7;
    return y < edge ? Pixel{}
                    : lit(HAZE, 0.46 + (y - edge) / height * 0.5 + (y < edge + 1.5 ? 0.14 : 0), x, y);
}

// Columns of old lava with different heights.
struct Wall {
    Material material;
    double light, low, high; // low, high: pixels above the layer's foot
    // wide is a column's width in pixels. It must be at least 2, because columns() divides by wide
    // - 1.
    int wide, seed;
};
Pixel columns(const Wall& wall, int x, int y, int height) {
    int number = x / wall.wide, within = x % wall.wide, count = WIDTH / wall.wide;
    // The first coordinate runs from 0 to 9 over the whole layer, and noise gets the same 9 as its
    // last argument. Change both together.
    double mass = noise(number * 9.0 / count, 1, wall.seed, 9), step = grain(number, 2, wall.seed + 1);
    // The clamp comes before pow, which has no real result for a negative base. With low 16 and
    // high 96, a mass of 0.5 gives 0.47 to the power 1.3, about 0.37, and so a height near 46
    // before the step is added.
    double high = wall.low + std::pow(std::clamp(mass * 1.5 - 0.28, 0.0, 1.0), 1.3) * (wall.high - wall.low) +
                  step * wall.wide * 1.1;
    double down = y - (height - high);
    if (down < 0) return {};
    double share = double(within) / (wall.wide - 1);
    if (down < 2) return lit(wall.material, wall.light + 0.30, x, y);
    // With 8 pixels to a column, the first three are lit, the next two are plain and the last
    // three are dark.
    double light = wall.light + (share < 0.34 ? 0.16 : share < 0.7 ? 0.02 : -0.16);
    // Each column has its own spacing and its own start, so the joints do not line up across the
    // wall.
    double joint = std::fmod(down + step * 40, 17 + step * 9);
    if (joint < 1) light -= 0.14;
    return lit(wall.material, light + std::min(0.12, down / height * 0.2), x, y);
}

// The remains of a burnt forest.
void trunks(Drawing& d) {
    d.outlined = false;
    for (const Stand& tree : row(13, 521, 0.9)) {
        double high = 22 + tree.size * 30, lean = (grain(tree.number, 1, 522) - 0.5) * 14,
               foot = d.height - 12;
        if (tree.x < 40 || tree.x > WIDTH - 40) continue;
        Vec3 root{tree.x, foot, 0}, top{tree.x + lean, foot - high, 0};
        d.capsule(root, top, 2.6, 0.9, {EARTH, -0.22});
        // Branches sit at 0.45, 0.60, 0.75 and 0.90 of the trunk, left and right in turn. On a
        // tree 40 high they reach 15.6, 12, 8.4 and 4.8 pixels.
        for (int branch = 0; branch < 4; ++branch) {
            double along = 0.45 + branch * 0.15, side = branch % 2 ? 1 : -1,
                   length = (1.1 - along) * high * 0.6;
            Vec3 from = root + (top - root) * along, to = from + Vec3{side * length, -length * 0.6, 0};
            d.capsule(from, to, 1.1, 0.5, {EARTH, -0.22});
        }
    }
}

// Cracks in the crust, with glowing lava below.
double crack(double x, double y, int count, double high, int seed) {
    // The crack is closed over long stretches.
    double whole = std::max(0.0, 0.62 - wave(x, y, 22, 60, seed + 2)) * 0.5;
    // The result is 0 along the lines where the main wave is 0.5, which makes thin cracks. The
    // inner wave moves x by up to 14 times its value so that they wander. Where the closing wave
    // is 0.5, whole is 0.06, more than either caller's limit.
    return whole +
           std::abs(wave(x + wave(x, y, count * 3, high / 2, seed + 1) * 14, y, count, high, seed) - 0.5);
}

const Recipe RECIPE([](Album& album) {
    layer(album, "far", 180, [](int x, int y) { return volcanoes(x, y, 180); });
    album.picture("landmark", 420, 140, [](Drawing& d) { // a dome of columns that has burst open
        d.fill([](int x, int y) {
            // Columns are 9 pixels wide, and column 0 is centred on x = 200.
            double u = x - 200.0, number = std::floor(u / 9 + 0.5), within = u / 9 + 0.5 - number;
            // The notch is deepest at column 3: its height is about 54 pixels there instead of
            // 120, before the random part.
            double bulge = 1 - std::pow(std::abs(number * 9 + 6) / 118, 2.2),
                   notch = std::exp(-std::pow((number - 3) / 2.2, 2)) * 0.55;
            double high = 128 * bulge * (1 - notch) + grain(int(number) + 50, 1, 531) * 14 - 8,
                   down = y - (140 - high);
            // The random part can add up to 6 pixels, so without the test of bulge stumps could
            // stand beyond the dome's edge.
            if (bulge < 0 || down < 0) return Pixel{};
            double light = 0.24 +
                           (within < 0.34  ? 0.14
                            : within < 0.7 ? 0
                                           : -0.13) -
                           u / 118 * 0.06 + (down < 2 ? 0.2 : 0);
            // Only columns 2 to 4 have so deep a notch. Their tops glow, and so does the seam on
            // their left, 22 rows down in column 3.
            if (notch > 0.25 && (down < 1.5 || (within < 0.12 && down < 40 * notch)))
                return pixel(FIRE, down < 12 ? 4 : 2); // the dome is still hot inside
            return lit(HAZE, light, x, y);
        });
    });
    layer(album, "middle", 140,
          [](int x, int y) { return columns({HAZE, 0.16, 16, 96, 8, 511}, x, y, 140); });
    album.picture("near", WIDTH, 100, [](Drawing& d) {
        trunks(d);
        d.fill([](int x, int y) {
            double edge = 78 - wave(x, 13, 541) * 18 - wave(x, 66, 542) * 7, down = y - edge;
            if (down < 0) return Pixel{};
            // The first rows below the edge stay whole, so no crack cuts the outline.
            if (double torn = crack(x, y, 40, 16, 543); torn < 0.022 && down > 4)
                return pixel(FIRE, torn < 0.010 ? 3 : 1);
            double block = wave(x, y, 90, 9, 545), beside = wave(x + 2, y + 2, 90, 9, 545);
            return lit(EARTH, 0.34 + (beside - block) * 0.9 + (down < 1.5 ? 0.2 : 0), x, y);
        });
    });
    layer(album, "ground", 40, [](int x, int y) {
        Pixel soil = ground({EARTH, EARTH, 4, 0.12, 6, 1.08}, x, y);
        double torn = crack(x, y, 54, 13, 551);
        if (soil.alpha && y > 10 && torn < 0.030) return pixel(FIRE, torn < 0.012 ? 4 : torn < 0.02 ? 2 : 1);
        return soil;
    });
});
} // namespace
