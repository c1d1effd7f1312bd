// The rust desert: flat mountains of an old sea floor, a stone arch, and dunes.
#include "content/worlds/Land.h"
using namespace land;

namespace {
// Layers of sandstone. Hard ones stand out and are lit.
double strata(double x, double down) {
    double level = down + wave(x, 9, 211) * 7, layer = std::floor(level / 5);
    double edge = level / 5 - layer;
    return (grain(int(layer), 3, 212) - 0.5) * 0.22 + (edge < 0.25 ? 0.08 : edge > 0.8 ? -0.08 : 0);
}
// The mountain's wall consists of pillars.
double pillars(double x, double down, int count) {
    auto face = [&](double x) { return wave(x, down, count, 70, 213); };
    return (face(x + 2) - face(x - 2)) * 0.55;
}

Pixel tables(int x, int y, int height) {
    // There are no mountains on the left of the Kolv, where the arch and the suns are.
    static const Stand TABLES[] = {
        {520, 0.3, 3}, {800, 0.42, 4}, {186, 0.5, 1}, {655, 0.7, 2}, {345, 0.95, 0}};
    for (const Stand& table : TABLES) {
        double high = height * (0.42 + table.size * 0.5), down = y - (height - high), u = from(table.x, x);
        down -= std::max(0.0, wave(x, 44, 215) - 0.55) * 16; // the rim is crumbling
        if (down < 0) continue;
        double cliff = high * 0.52,
               half = 26 + table.size * 62 + (wave(u * 0 + down, 90, 216 + table.number) - 0.5) * 5;
        if (down > cliff) half += (down - cliff) * 1.15 + (down - cliff) * (down - cliff) * 0.012;
        if (std::abs(u) > half) continue;
        double light = 0.62 - u / half * 0.14;
        if (down < 1.6)
            light += 0.25;
        else if (down < cliff)
            light += strata(x, down) + pillars(x, down, 130);
        else
            light += 0.05 + (wave(u * 5 * 40 / half, down, 160, 60, 217) - 0.5) * 0.22; // fans of rubble
        return lit(HAZE, light + (down > cliff ? (down - cliff) / height * 0.25 : 0), x, y);
    }
    return {};
}

// The arch: two feet and a back of rock, with a hole between them.
Pixel arch(int x, int y, int height) {
    double u = x - 150.0, v = height - y, rough = (noise(x / 9.0, y / 7.0, 221) - 0.5) * 9;
    double back = std::hypot(u / 128, v / 118) * 100 + rough * 0.7,
           hole = std::hypot((u - 14) / 74, v / 84) * 100 + rough;
    if (back > 100 || hole < 100) return {};
    double light = 0.30 + strata(x, y) * 0.8;
    auto mass = [](double x, double y) { return noise(x / 12, y / 22, 223); };
    light += (mass(x + 2.0, y + 2.0) - mass(x - 2.0, y - 2.0)) * 0.5 + (back > 95 && u < 40 ? 0.16 : 0);
    if (hole < 107 && u > 14) light += 0.10; // sunlight through the hole
    if (hole < 107 && u < 0) light -= 0.12;
    return lit(HAZE, light, x, y);
}

// Dunes. They rise slowly on the left, from where the wind comes, and are steep and dark on the right.
struct Dunes {
    int count, seed;
    double low, high; // shares of the layer's height
    Material material;
    double light;
};
Pixel dunes(const Dunes& d, const std::vector<Stand>& all, int x, int y, int height) {
    for (const Stand& dune : all) {
        double high = height * (d.low + dune.size * (d.high - d.low)), reach = WIDTH * 1.25 / d.count;
        double u = from(dune.x, x), lee = reach * 0.62, along = u < 0 ? -u / reach : u / lee;
        if (along > 1) continue;
        double surface = height - high * (0.5 + 0.5 * std::cos(along * std::numbers::pi)) *
                                      (u < 0 ? 1 : 0.55 + 0.45 * (1 - along));
        double down = y - surface;
        if (down < 0) continue;
        double fallen = y - (height - high),
               crest = fallen * 0.9 + std::sin(fallen / 9 + dune.number) * 5 * std::min(1.0, fallen / 14);
        bool shaded = u > crest * 0.55 - 1;
        double ripple = std::sin((y * 1.0 + x * 0.22 + wave(x, 30, d.seed + 1) * 18) * 1.15);
        double light = shaded ? d.light - 0.17 + fallen / height * 0.12
                              : d.light + 0.16 - fallen / height * 0.20 + (ripple > 0.72 ? -0.07 : 0);
        if (!shaded && down < 1.3) light += 0.15;
        return lit(d.material, light, x, y);
    }
    return {};
}

// Dry shrubs.
void bushes(Drawing& d) {
    for (const Stand& bush : row(26, 231, 0.95)) {
        int foot = d.height - 12 - int(bush.size * 10), stems = 4 + int(bush.size * 5);
        for (int stem = 0; stem < stems; ++stem) {
            double lean = (stem - (stems - 1) / 2.0) * 0.34 + 0.1,
                   length = 5 + grain(bush.number, stem, 232) * 8;
            for (double along = 0; along < length; ++along) {
                int x = int(bush.x + lean * along + lean * along * along * 0.05 + WIDTH) % WIDTH;
                d.dot(x, foot - int(along * 0.8), EARTH, along > length * 0.7 ? 4 : lean < 0 ? 2 : 1);
            }
        }
    }
}

const Recipe RECIPE([](Album& album) {
    layer(album, "far", 180, [](int x, int y) {
        Pixel table = tables(x, y, 180);
        return table.alpha || y < 124 ? table : lit(HAZE, 0.24, x, y); // the plain behind the arch
    });
    album.picture("landmark", 420, 140,
                  [](Drawing& d) { d.fill([](int x, int y) { return arch(x, y, 140); }); });
    layer(album, "middle", 140, [](int x, int y) {
        static const auto ROW = row(8, 241);
        Pixel dune = dunes({8, 241, 0.34, 0.74, HAZE, 0.32}, ROW, x, y, 140);
        return dune.alpha || y < 112 ? dune : lit(HAZE, 0.26, x, y);
    });
    album.picture("near", WIDTH, 100, [](Drawing& d) {
        static const auto ROW = row(11, 251);
        d.fill([](int x, int y) {
            Pixel dune = dunes({11, 251, 0.30, 0.62, EARTH, 0.42}, ROW, x, y, 100);
            return dune.alpha || y < 76 ? dune : lit(EARTH, 0.36, x, y);
        });
        bushes(d);
    });
    layer(album, "ground", 40, [](int x, int y) {
        Pixel soil = ground({EARTH, EARTH, 5, 0.22, 5, 1.05}, x, y);
        bool ripples =
            soil.alpha && y > 8 && y < 13 && std::sin(x * 0.5 + wave(x, 50, 261) * 20 + y * 1.4) > 0.86;
        return ripples ? pixel(EARTH, 3) : soil;
    });
});
} // namespace
