// The skies of all lands except for the first one. Each has a feature of its own. The left and right edges of
// sky and clouds match, so that they can be repeated.
#include "content/worlds/Land.h"
using namespace land;

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int HEIGHT = 400;

struct Sky {
    double lowest, curve; // brightness at the top, 0 to 1, and how late it gets lighter below
    double stars;         // number of stars, as a share of a clear night's
    double drift;         // how wavy the bands of light are
};

Pixel night(const Sky& sky, double x, double y) {
    double down = std::max(0.0, y / HEIGHT), chance = grain(int(x), int(y), 9);
    if (chance > 1 - 0.0026 * sky.stars * (1 - down))
        return pixel(TEXT, chance > 1 - 0.0007 * sky.stars ? 6 : 3);
    double light =
        sky.lowest + std::pow(down, sky.curve) * (1 - sky.lowest) + (wave(x, y, 16, 20, 3) - 0.5) * sky.drift;
    return pixel(SKY, int(std::clamp(light * 8 + weave(int(x), int(y)) * 0.45, 0.0, 7.0)));
}

// Whether a cloud or a light covers the sky at this pixel. Where `strength` is near 0.5, it is dithered.
bool shows(double strength, int x, int y) { return strength + weave(x, y) * 0.5 > 0.5; }

// Two suns in the dust, with bands across the larger one.
Pixel desert(int x, int y) {
    double great = std::hypot(x - 820.0, y - 288.0), small = std::hypot(x - 936.0, y - 236.0),
           band = std::sin(y * 0.42) + (y - 318) / 26.0;
    if (great < 52 && band < 0.9) return pixel(FIRE, great < 46 ? 7 : 6);
    if (small < 13) return pixel(FIRE, 7);
    if (shows((70 - great) / 36, x, y) && band < 1.2) return pixel(SKY, 7);
    return night({0.12, 1.3, 0.1, 0.22}, x, y);
}

// Curtains of light that hang over the fens.
Pixel fens(int x, int y) {
    double most = 0;
    for (int curtain = 0; curtain < 2; ++curtain) {
        double foot = 176 + curtain * 74 + (wave(x, 0, 5 + curtain * 3, 1, 31 + curtain) - 0.5) * 130;
        double ray = wave(x + y * 0.08, 0, 240, 1, 36 + curtain), fold = wave(x, 0, 19, 1, 38 + curtain);
        double above = (foot - y) / (70 + fold * 50 + ray * 26);
        if (above > 0 && above < 1)
            most = std::max(most, std::pow(1 - above, 1.5) * std::min(1.0, above * 12) *
                                      std::clamp(fold * 1.7 - 0.35, 0.0, 1.0) * (0.6 + ray * 0.5));
    }
    if (shows(most * 2.2, x, y)) return pixel(BEACON, 1 + (most + weave(x, y) * 0.12 > 0.45));
    return night({0.04, 1.5, 0.7, 0.14}, x, y);
}

// Ice in the air: a ring around the sun, and a bright spot on each side of it.
Pixel ice(int x, int y) {
    double u = x - 760.0, v = y - 252.0, far = std::hypot(u, v);
    if (far < 15) return pixel(TEXT, 7);
    // The sun in the frost, with pale gold at its rim and its side spots.
    double ring = 1 - std::abs(far - 88) / 5, dogs = 1 - std::hypot((std::abs(u) - 88) / 9, v / 14);
    if (far < 18 || shows(std::max(dogs * 1.5 - 0.5, (30 - far) / 12), x, y)) return pixel(BONE, 7);
    if (shows(std::max({ring * 0.7, dogs * 1.6, (46 - far) / 26}), x, y)) return pixel(SKY, 7);
    if (shows((150 - far) / 190 - 0.1, x, y)) return pixel(SKY, far < 88 ? 6 : 5);
    if (grain(x, y, 17) > 0.9992) return pixel(TEXT, 7);
    return night({0.1, 1.1, 0.5, 0.08}, x, y);
}

// Clouds of ash over each volcano, which glow from below, and flying embers.
struct Billow {
    // `depth`: higher is nearer to the viewer. `up`: height above the ground, in heights of the picture.
    double x, y, size, depth, up;
};
std::vector<Billow> ashClouds() {
    constexpr int CLOUDS_PER_VOLCANO = 420;
    std::vector<Billow> all;
    for (int root : {210, 560, 1010})
        for (int i = 0; i < CLOUDS_PER_VOLCANO; ++i) {
            auto chance = [&](int draw) { return grain(i, draw, root); };
            double up = 2.2 * std::pow(i / double(CLOUDS_PER_VOLCANO), 1.4),
                   half = 8 + 105 * std::pow(up, 1.2);
            double middle = root + std::sin(up * 3 + root) * 40 * up;
            all.push_back({middle + (chance(1) * 2 - 1) * half,
                           HEIGHT * (1 - up) + (chance(2) - 0.5) * half * 0.4,
                           (6 + half * 0.19) * (0.7 + chance(3) * 0.5), chance(4), up});
        }
    return all;
}
Pixel ashes(int x, int y) {
    static const std::vector<Billow> ALL = ashClouds();
    const Billow* front = nullptr;
    double nearest = 0, light = 0, under = 0;
    for (const Billow& billow : ALL) {
        double v = (y - billow.y) / billow.size;
        if (std::abs(v) > 1) continue;
        double u = from(billow.x, x) / billow.size, z = 1 - u * u - v * v;
        if (z < 0) continue;
        z = std::sqrt(z);
        double height = (z + billow.depth) * billow.size;
        if (height > nearest)
            front = &billow, nearest = height, light = 0.5 * z - 0.45 * u - 0.6 * v, under = v - u * 0.3;
    }
    if (front) {
        double woven = weave(x, y) * 0.5, glow = 0.75 - front->up * 1.9 + under * 0.75 + woven * 0.4;
        if (glow > 0.5) return pixel(FIRE, 1 + int(std::min((glow - 0.5) * 4, 2.0)));
        return pixel(HAZE, int(std::clamp(1.1 + front->depth * 0.8 + light * 2.6 + woven, 0.0, 4.9)));
    }
    if (grain(x, y, 55) > 0.9984 + (HEIGHT - y) * 3e-6) return pixel(FIRE, 5);
    return night({0.02, 2.2, 0.2, 0.16}, x, y);
}

// Seven moons, from the large one with its ring down to a tiny one.
Pixel moons(int x, int y) {
    struct Moon {
        double x, y, size;
    };
    constexpr Moon MOONS[] = {{700, 252, 44}, {842, 196, 20}, {540, 156, 15}, {930, 276, 11},
                              {380, 224, 8},  {1010, 136, 6}, {330, 120, 4}};
    double tilt = (x - 700) * 0.28, ring = std::hypot((x - 700) / 78.0, (y - 252 + tilt) / 13.0);
    if (ring > 0.86 && ring < 1 && (y > 252 - tilt || std::hypot(x - 700.0, y - 252.0) > 44))
        return pixel(BONE, 5);
    for (const Moon& moon : MOONS) {
        double u = (x - moon.x) / moon.size, v = (y - moon.y) / moon.size;
        if (u * u + v * v > 1) continue;
        double day = 0.35 - u * 0.55 - v * 0.5 + (noise(x / 6.0, y / 6.0, 61) - 0.5) * 0.4;
        return day > 0 ? pixel(BONE, 2 + int(std::min(day * 5, 4.0))) : pixel(SKY, 3);
    }
    return night({0.02, 1.8, 1.2, 0.12}, x, y);
}

// A sea of clouds below, a river of stars above.
Pixel heights(int x, int y) {
    static const std::vector<Stand> ROWS[] = {land::row(22, 71, 1), land::row(26, 72, 1),
                                              land::row(30, 73, 1), land::row(34, 74, 1)};
    for (int row = 3; row >= 0; --row) {
        double line = 258 + row * 38 - wave(x, 5 + row * 2, 75 + row) * 44;
        double below = y - heaped(ROWS[size_t(row)], 14, 44, x, line);
        if (below < 0) continue;
        double fold = wave(x + below, y, 38, 15, 85) - 0.5;
        return pixel(HAZE, int(std::clamp(6.9 - std::sqrt(below) * 0.42 - (3 - row) * 0.35 + fold * 1.5 +
                                              weave(x, y) * 0.8,
                                          3.0, 7.0)));
    }
    double river = 1 - std::abs(y - 90 - std::sin(x * TURN / WIDTH) * 50) / 46;
    if (river > 0 && grain(x, y, 79) > 1 - river * 0.02) return pixel(TEXT, grain(y, x, 78) > 0.8 ? 7 : 4);
    return night({0.08 + std::max(0.0, river) * 0.07, 1.4, 1, 0.08}, x, y);
}

struct Weather {
    double cover, flat; // share of the sky that is covered; flat: 1 gives long bands, 0 towers
};

Pixel cloud(const Weather& weather, int x, int y, int height) {
    double high = 14 + (1 - weather.flat) * 26, band = 1 - std::abs(y * 2.0 / height - 1);
    int count = 7 + int(weather.flat * 3);
    auto mass = [&](double dy) {
        return wave(x, y + dy, count, high, 21) * 0.6 + wave(x, y + dy, count * 3, high * 0.4, 22) * 0.27 +
               wave(x, y + dy, count * 9, high * 0.2, 23) * 0.13;
    };
    double over = mass(0) * std::sqrt(band) - (1 - weather.cover);
    if (over < 0) return {};
    return pixel(HAZE, mass(-5) > mass(0) ? 4 : over < 0.03 ? 6 : 5, std::min(200, 80 + int(over * 700)));
}

const Recipe RECIPE([](Album& album) {
    struct World {
        const char* name;
        Pixel (*sky)(int x, int y);
        Weather weather;
    };
    constexpr World WORLDS[] = {{"world2/", desert, {0.54, 1}}, {"world3/", fens, {0.6, 0.7}},
                                {"world4/", ice, {0.5, 0.9}},   {"world5/", ashes, {0.62, 0.1}},
                                {"world6/", moons, {0.5, 0.5}}, {"world7/", heights, {0.56, 0}}};
    for (const World& world : WORLDS) {
        album.picture(std::string(world.name) + "bg", WIDTH, HEIGHT, [=](Drawing& d) { d.fill(world.sky); });
        // The sky above the picture "bg", for views that reach higher.
        album.picture(std::string(world.name) + "night", WIDTH, HEIGHT,
                      [=](Drawing& d) { d.fill([&](int x, int y) { return world.sky(x, y - HEIGHT); }); });
        album.picture(std::string(world.name) + "clouds", WIDTH, 160, [=](Drawing& d) {
            d.fill([&](int x, int y) { return cloud(world.weather, x, y, d.height); });
        });
    }
});
} // namespace
