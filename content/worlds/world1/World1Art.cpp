// The violet highlands: terraced hills under a low moon, and the ribs of a huge skeleton. The left and right
// edges of each layer match, so that it can be repeated.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr int WIDTH = 960;

// The height of a ridge with flat steps and worn slopes, from 0 to 1.
double ridge(double x, int waves, int seed) {
    double across = x / WIDTH;
    double height = noise(across * waves, seed, seed, waves) * 0.65 +
                    noise(across * waves * 3, seed, seed + 1, waves * 3) * 0.25;
    double steps = std::floor(height * 7) / 7, slope = height * 7 - std::floor(height * 7);
    height = steps + std::clamp((slope - 0.55) / 0.45, 0.0, 1.0) / 7;
    return height + noise(across * waves * 14, seed, seed + 2, waves * 14) * 0.05;
}

Pixel sky(int x, int y, int height) {
    double down = double(y) / height, drift = noise(x * 24.0 / WIDTH, y / 22.0, 3, 24) - 0.5;
    double light = 0.02 + std::pow(down, 1.7) * 0.98 + drift * 0.10 * (1 - down * 0.5);
    // Stars in the dark part of the sky: most are faint, a few are bright.
    if (double chance = grain(x, y, 9); chance > 0.9975 + down * 0.004)
        return pixel(TEXT, chance > 0.9993 ? 6 : 3);
    return pixel(SKY, int(std::clamp(light * 8 + weave(x, y) * 0.45, 0.0, 7.0)));
}

// A thin crescent moon that opens upward, with a faintly visible dark side.
void moon(Drawing& d) {
    d.outlined = false;
    d.fill([&](int x, int y) {
        double u = x + 0.5 - 48, v = y + 0.5 - 48, far = std::hypot(u, v), bite = std::hypot(u - 11, v + 17);
        if (far > 40) return far < 46 ? pixel(SKY, 7, int(70 * (46 - far) / 6)) : Pixel{};
        double craters = noise(x / 7.0, y / 7.0, 4) * 0.5 + noise(x / 3.5, y / 3.5, 5) * 0.2;
        if (bite > 36) return pixel(BONE, 5 - (craters > 0.42) - (bite < 38), 190);
        return pixel(SKY, craters > 0.45 ? 4 : 5, 110);
    });
}

Pixel clouds(int x, int y, int height) {
    double across = double(x) / WIDTH, band = 1 - std::abs(y * 2.0 / height - 1);
    auto mass = [=](double y) {
        return noise(across * 6, y / 26.0, 21, 6) * 0.6 + noise(across * 20, y / 9.0, 22, 20) * 0.28 +
               noise(across * 60, y / 4.0, 23, 60) * 0.12;
    };
    double over = mass(y) * std::sqrt(band) - 0.44;
    if (over < 0) return {};
    bool shaded = mass(y - 7) - mass(y) + weave(x, y) * 0.1 > 0.02; // shaded by the cloud above it
    return pixel(HAZE, 5 - shaded + (over < 0.03), std::min(190, 90 + int(over * 700)));
}

// Hills that fade into mist toward their foot. Their upper edge is lit.
struct Hills {
    int waves, seed;
    double rise, foot; // shares of the layer's height
    Material material;
    double light;
};

Pixel hills(const Hills& h, int x, int y, int height) {
    double top = height * (1 - h.foot - ridge(x, h.waves, h.seed) * h.rise);
    if (y < top) return {};
    double below = y - top, grainy = noise(x * 60.0 / WIDTH, y / 9.0, h.seed + 5, 60) - 0.5;
    double slope = (ridge(x + 7, h.waves, h.seed) - ridge(x - 7, h.waves, h.seed)) / 5;
    double light = h.light + grainy * 0.10 - slope * 2.2 + std::min(below / height, 0.6) * 0.22;
    if (below < 1.5)
        light += 0.2;
    else if (std::fmod(below + grainy * 5, 13) < 1.2)
        light -= 0.1; // terraces
    return pixel(h.material, 1 + int(std::clamp(light + weave(x, y) * 0.08, 0.0, 0.99) * 6));
}

// A rib that rises straight out of the ground and bends over at the top.
void rib(Drawing& d, double x, double height, double reach, Ink ink) {
    auto at = [&](double along) {
        double angle = along * 2.15;
        return Vec3{x + (1 - std::cos(angle)) * reach, d.height + 4 - std::sin(std::min(angle, 2.0)) * height,
                    0};
    };
    for (int i = 0; i < 24; ++i) {
        auto thick = [&](double along) { return height * (0.062 - 0.05 * along * along); };
        d.capsule(at(i / 24.0), at((i + 1) / 24.0), thick(i / 24.0), thick((i + 1) / 24.0), ink);
    }
}

const Recipe RECIPE([](Album& album) {
    album.picture("bg", WIDTH, 400,
                  [](Drawing& d) { d.fill([&](int x, int y) { return sky(x, y, d.height); }); });
    // The sky above the painted part, for views that reach higher.
    album.picture("night", WIDTH, 400, [](Drawing& d) {
        d.fill([&](int x, int y) {
            double chance = grain(x, y, 9);
            if (chance > 0.9975) return pixel(TEXT, chance > 0.9993 ? 6 : 3);
            // The sky hardly changes up here, so it is stretched. Its stars are left out, as they would be
            // stretched, too.
            Pixel above = sky(x, y / 12, 400);
            return above.row == SKY.row && y < 399 ? above : pixel(SKY, 0);
        });
    });
    album.picture("moon", 96, 96, moon);
    album.picture("clouds", WIDTH, 120,
                  [](Drawing& d) { d.fill([&](int x, int y) { return clouds(x, y, d.height); }); });
    album.picture("far", WIDTH, 180, [](Drawing& d) {
        d.fill([&](int x, int y) { return hills({4, 31, 0.85, 0.1, HAZE, 0.5}, x, y, d.height); });
    });
    album.picture("ribs", 420, 140, [](Drawing& d) {
        d.outlined = false, d.dither = 0.5;
        for (int i = 0; i < 6; ++i) {
            double size = 118 - std::abs(i - 2.4) * 18;
            rib(d, 80 + i * 46, size * 0.88, size * 0.3, {HAZE, -0.30});
            rib(d, 34 + i * 50, size, size * 0.42, {HAZE, -0.12});
        }
    });
    album.picture("middle", WIDTH, 140, [](Drawing& d) {
        d.fill([&](int x, int y) { return hills({6, 51, 0.8, 0.12, HAZE, 0.14}, x, y, d.height); });
    });
    album.picture("near", WIDTH, 100, [](Drawing& d) {
        d.fill([&](int x, int y) { return hills({9, 71, 0.62, 0.14, EARTH, 0.24}, x, y, d.height); });
    });
    // The ground layer in front: a worn edge with tufts of grass, and the soil below.
    album.picture("ground", WIDTH, 40, [](Drawing& d) {
        d.fill([](int x, int y) {
            auto wave = [&](int count, int seed) {
                return noise(x * double(count) / WIDTH, y / 6.0, seed, count);
            };
            double edge = 7 + noise(x * 30.0 / WIDTH, 1, 81, 30) * 2.5;
            double tuft = noise(x * 90.0 / WIDTH, 2, 82, 90), blade = grain(x, 0, 84);
            if (y < edge) {
                bool grows = tuft > 0.6 && blade > 0.35 && edge - y < (tuft - 0.55) * 12 * blade + 1;
                return grows ? pixel(MOSS, edge - y > 2 ? 5 : 4) : Pixel{};
            }
            double root = 2.5 + noise(x * 200.0 / WIDTH, 3, 85, 200) * 5 - (tuft < 0.35 ? 2 : 0);
            if (y < edge + root) return pixel(MOSS, y < edge + 1 ? 4 : y < edge + root * 0.6 ? 3 : 2);
            double deep = (y - edge) / 33, stone = wave(140, 86), soil = wave(60, 87);
            double light = 0.60 + (soil - 0.5) * 0.3;
            if (stone > 0.7) light += noise(x * 140.0 / WIDTH, (y + 1.5) / 6, 86, 140) < stone ? -0.1 : 0.24;
            light *= 1 - deep * deep; // the soil fades into the dark below
            return pixel(EARTH, 1 + int(std::clamp(light + weave(x, y) * 0.14, 0.0, 0.99) * 6));
        });
    });
});
} // namespace
