// Pictures of the landing: clouds that rush past, the impact, and its dust.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// These streaks repeat without a seam in both directions, as they scroll during the whole fall.
void streaks(Drawing& d) {
    for (int i = 0; i < 34; ++i) {
        int x = int(grain(i, 1, 7) * d.width), top = int(grain(i, 2, 7) * d.height);
        int length = 40 + int(grain(i, 3, 7) * 110), strong = 70 + int(grain(i, 4, 7) * 150);
        for (int y = 0; y < length; ++y) {
            double along = double(y) / length;
            // The sine starts at 0, peaks just past the middle of the streak and ends at about 16
            // percent, so the tail stops more sharply than the head begins.
            int alpha = int(strong * std::sin(along * std::numbers::pi / 2 * 1.9));
            // i % 3 / 2 is 1 only for every third streak, which becomes two pixels wide. The
            // remainders wrap streaks that cross an edge.
            for (int side = 0; side <= i % 3 / 2; ++side)
                if (alpha > 0) d.dot((x + side) % d.width, (top + y) % d.height, pixel(HAZE, 7, alpha));
        }
    }
}

// Thick clouds that repeat without a seam.
void clouds(Drawing& d) {
    auto mass = [&](double x, double y) {
        double u = x / d.width, v = y / d.height;
        // u and v run from 0 to 1, and the last two arguments repeat each noise after as many
        // cells as it spans, here 24 by 16. Change a factor and its period together, or a seam
        // appears.
        double rough = noise(u * 24, v * 16, 74, 24, 16) * 0.27 + noise(u * 64, v * 48, 75, 64, 48) * 0.13;
        return noise(u * 7, v * 6, 73, 7, 6) * 0.6 + rough;
    };
    d.fill([&](int x, int y) {
        double here = mass(x, y), over = here - 0.5;
        if (over < 0) return Pixel{};
        // Compares the thickness with that of a point up and to the left, so slopes facing that
        // way look lit.
        double light = 0.62 + (here - mass(x - 4, y - 7)) * 2.4 + weave(x, y) * 0.1;
        // The shades run from 2 to 7. The opacity starts at 70 and reaches its limit of 225 at
        // about 0.08 above the threshold, which keeps the soft edge narrow.
        return pixel(HAZE, 2 + int(std::clamp(light, 0.0, 0.99) * 6), std::min(225, 70 + int(over * 1900)));
    });
}

// Earth flies up around the Kolv, and dust spreads along the ground.
void impact(Drawing& d, double t) {
    double middle = d.width / 2.0, ground = d.height - 10;
    for (int i = 0; i < 70; ++i) {
        double side = i % 2 ? 1 : -1, swift = grain(i, 1, 9), steep = grain(i, 2, 9),
               size = 1.2 + grain(i, 3, 9) * 2.8;
        // A throw under gravity: a speed of 440 peaks at about 113 pixels near t = 0.51 and is
        // back on the ground at about t = 1.02.
        double rise = (110 + steep * 330) * t - 430 * t * t;
        double x = middle + side * (30 + swift * 46 + t * (20 + swift * 90 * (1.3 - steep)));
        if (rise > -4)
            d.ball({x, ground - rise, 2}, {size * 1.2, size, size}, {i % 3 ? EARTH : ROCK, 0.24},
                   grain(i, 4, 9) * 3 + t * 5);
    }
    // The root makes the dust fast at first: the front goes from 70 to 154 pixels, and has done
    // half of that at t = 0.25. `high` stays above 10, so dust() can divide by it.
    double front = 70 + std::sqrt(t) * 84,
           high = 10 + 60 * std::sin(std::min(1.0, t * 1.5 + 0.12) * 1.8) * (1 - t * 0.45);
    auto dust = [&](double x, double y) { // thickness of the dust; below 0: none
        double out = std::abs(x - middle), up = ground - y;
        double wall =
            std::exp(-std::pow((out - front * 0.8) / (front * 0.36), 2)) * std::min(1.0, 0.55 + out / 160);
        // The sign flips at the middle, so the curls drift outwards on both sides while they rise.
        double curl = noise(x / 19 - t * 2 * (x < middle ? -1 : 1), y / 16 + t * 3, 61) * 0.66 +
                      noise(x / 7, y / 7 + t * 4, 62) * 0.2;
        return wall * (1.15 - up / high) + curl - 0.66 - t * t * 0.75 - std::max(0.0, up / high - 0.7) * 0.4;
    };
    d.fill([&](int x, int y) {
        // The flash shrinks with time and is gone from t = 0.15 on.
        double flash = 1 - t * 6, glow = std::hypot((x - middle) / 104, (y - ground) / 26);
        if (flash > 0.1 && y < ground + 3 && glow < flash) return pixel(FIRE, 7 - int(glow / flash * 4));
        double thick = dust(x, y);
        if (thick < 0 || y > ground + 4) return Pixel{};
        double light = 0.5 + (thick - dust(x - 3, y - 4)) * 1.1;
        return pixel(SMOKE, 2 + int(std::clamp(light, 0.0, 0.99) * 6), thick < 0.06 ? 130 : 235);
    });
}

const Recipe RECIPE([](Album& album) {
    album.picture("streaks", 240, 256, streaks);
    album.picture("clouds", 1024, 512, clouds);
    album.sheet("impact", 320, 150).animation("impact", 14, 14, Once).draw(impact);
    album.sheet("debris", 14, 14).animation("default", 6).draw([](Drawing& d, double t) {
        // Adding 0.5 rounds to the nearest piece: t = 2/6 gives 2.5 and so 2, even if t is
        // slightly too small. Debris picks one frame at random, so the frames are separate pieces
        // and no motion.
        int kind = int(t * 6 + 0.5);
        double size = 2.6 + grain(kind, 1, 5) * 2;
        Material stuff = kind % 3 == 2 ? MOSS : kind % 3 ? ROCK : EARTH;
        d.ball({7, 7, 0}, {size * 1.25, size, size}, {stuff, 0.24, 0.2}, grain(kind, 2, 5) * 3);
        d.ball({7 + size * 0.5, 7 - size * 0.4, 2}, {size * 0.6, size * 0.6, size}, {stuff, 0.32}, 0.4);
    });
    // A puff of smoke. Particles enlarge it, and play its frames once during their lifetime.
    album.sheet("smoke", 24, 24).animation("default", 6, 10, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int i = 0; i < 6; ++i) {
            double angle = i * TURN / 6 + t, far = 3 + t * 4.5, size = 4.6 * (1 - t * t * 0.85);
            // At t = 1 the size is 0.69, so the last trace of the puff vanishes.
            if (size > 0.7)
                d.ball({12 + std::cos(angle) * far, 12 + std::sin(angle) * far, double(i % 3)},
                       {size, size, size}, {SMOKE, 0.14 - t * 0.15});
        }
    });
});
} // namespace
