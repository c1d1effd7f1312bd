// Fire that turns to smoke from the outside in, and smoke that tears open from the middle.
#include "art/Album.h"
#include <algorithm>
#include <cmath>

namespace {
// The pixel of a fire. `far` runs from 0 in the middle to 1 at the edge; `rough` is noise from 0 to 1.
Pixel burning(double far, double rough, double light, double t) {
    // The fire starts at 42% of its radius and grows quickly, then ever more slowly, to full size
    // at about t = 0.53, where t * 1.9 passes 1.
    double reach = 0.42 + 0.58 * std::sqrt(std::min(1.0, t * 1.9));
    // How far the pixel lies inside the ragged edge; below 0 it is outside. Noise moves the edge
    // between 0.78 and 1.08 times `reach`.
    double over = reach * (0.78 + rough * 0.3) - far;
    // The first moments are a plain bright disc in two tones, without noise.
    if (t < 0.08) return far < 0.55 ? pixel(FIRE, far < 0.42 ? 7 : 6) : Pixel{};
    // The second test tears the holes. Its threshold is at or below 0 until t = 0.42, so no pixel
    // fails it before then. At t = 1 it is about 1.27 in the middle, more than noise can reach,
    // but 0.66 at the edge, where the densest smoke still stands.
    if (over < 0 || rough < (t - 0.42) * 1.75 * (1.25 - far * 0.6)) return {};
    // Heat falls with time and with distance, so the edge turns to smoke first: with noise of 0.5
    // that happens at t = 0.3 at the edge and at t = 0.58 in the middle.
    double heat = 1.45 - t * 2.5 - far * 0.7 + (rough - 0.5) * 0.9;
    if (heat > 0) return pixel(FIRE, 2 + int(std::min(heat * 7, 5.0)));
    return pixel(SMOKE, int(std::clamp(3.2 + light * 7 - t * 1.5, 1.0, 6.0)), t > 0.8 ? 190 : 255);
}

// Mixes coarse noise with finer noise. The weights add up to 1, so the result keeps the range of
// `noise`. Time shifts both layers upward at different speeds, which makes the pattern churn as it
// rises. The offset of 40 keeps the coordinates positive in the pictures drawn here.
double billow(double x, double y, double t, int seed) {
    return noise(x / 9 + 40, y / 9 + 40 + t * 2, seed) * 0.62 +
           noise(x / 4 + 40, y / 4 + 40 + t * 3, seed + 1) * 0.38;
}

Sheet::Paint ball(double radius, int seed) {
    return [=](Drawing& d, double t) {
        d.fill([&](int px, int py) {
            // Measures from the middle of the pixel to the middle of the fire, which climbs by 12%
            // of the radius over the animation.
            double x = px + 0.5 - d.width / 2.0, y = py + 0.5 - d.height / 2.0 + t * radius * 0.12;
            // Treats the noise as a height: a pixel higher than its neighbour to the upper left
            // faces that way and gets lighter smoke.
            double rough = billow(x, y, t, seed), above = billow(x - 2, y - 2.5, t, seed);
            return burning(std::hypot(x, y) / radius, rough, rough - above, t);
        });
    };
}

// Dust that a charge throws out of the rock: puffs that fly apart, hover, and dissolve from the middle
// outward.
Sheet::Paint dust(double radius, int seed) {
    return [=](Drawing& d, double t) {
        const double TURN_PER_PUFF = 2.4; // radians; at this angle puffs never line up
        // The puffs start almost halfway out (0.49 at t = 0), slow down, and hover from about t =
        // 0.53.
        double middle = d.width / 2.0, out = 1 - std::pow(1 - std::min(1.0, t * 1.5 + 0.2), 3);
        int puffs = 14 + int(radius / 3);
        d.outlined = false;
        for (int i = 0; i < puffs; ++i) {
            // The square root spreads the puffs evenly over the disc's area; without it they would
            // crowd in the middle.
            double far = std::sqrt((i + 0.5) / puffs), chance = grain(i, 0, seed),
                   angle = i * TURN_PER_PUFF + chance;
            // The share of the puff that is left. With a chance of 0.5, a puff in the middle
            // shrinks from t = 0.275 to 0.725, one at the edge only from t = 0.575.
            double left = std::clamp((0.85 + far * 0.3 - chance * 0.25 - t) / 0.45, 0.0, 1.0);
            // The root keeps a puff large for long and then lets it vanish fast: with a quarter
            // left it still has half its size.
            double size = radius * (0.17 + 0.13 * grain(i, 1, seed)) * (0.6 + 0.4 * out) * std::sqrt(left);
            if (size < 1) continue;
            double way = far * radius * 0.74 * out;
            d.ball({middle + std::cos(angle) * way, middle + std::sin(angle) * way - t * radius * 0.1,
                    (1 - far) * radius},
                   {size, size, size}, {SMOKE, 0.22 - t * 0.16 - far * 0.08});
        }
    };
}
Sheet::Paint heart(double radius, int seed) {
    return [=](Drawing& d, double t) {
        d.fill([&](int px, int py) {
            double x = px + 0.5 - d.width / 2.0, y = py + 0.5 - d.height / 2.0;
            double edge = radius * (0.85 + 0.3 * billow(x, y, t, seed)), far = std::hypot(x, y);
            bool hollow = t > 0.6 && far < edge * 0.6;
            return t == 1 || hollow || far > edge * (0.7 + t * 0.4) ? Pixel{}
                                                                    : pixel(LAMP, far < edge * 0.75 ? 7 : 6);
        });
    };
}
// The index becomes the number in the sheets' names, and MiningBlast loads them by the index of
// its own list of sizes. Both lists need the same length and order, from small to large.
constexpr double MINING_BLAST_RADII[] = {26, 36, 47, 60, 78}; // pixels

const Recipe RECIPE([](Album& album) {
    for (int i = 0; double radius : MINING_BLAST_RADII) {
        int side = int(radius) * 2 + 8, core = side / 2;
        album.sheet("mining_dust" + std::to_string(i), side, side)
            .animation("default", 10 + i, 15, Once)
            .draw(dust(radius, 51 + i));
        album.sheet("mining_heart" + std::to_string(i), core, core)
            .animation("default", 4, 16, Once)
            .draw(heart(radius * 0.42, 61 + i));
        ++i;
    }
    // The radii leave room for the ragged edge: 29 * 1.08 is about 31.3, just within half of the
    // 64 pixels.
    album.sheet("explosion", 64, 64).animation("default", 9, 16, Once).draw(ball(29, 11));
    album.sheet("explosion_small", 40, 40).animation("default", 8, 18, Once).draw(ball(18, 21));
    album.sheet("explosion_big", 112, 112).animation("default", 11, 16, Once).draw(ball(51, 31));
    // An explosion to the right, from the middle of the picture's left edge.
    album.sheet("directional1", 96, 56).animation("default", 9, 16, Once).draw([](Drawing& d, double t) {
        d.fill([&](int px, int py) {
            // The fire widens like a cone, from 5 pixels to either side of the axis at the left
            // edge to about 24 at the right.
            double x = px + 0.5, y = py + 0.5 - 28, spread = 5 + x * 0.2;
            // Subtracting t * 30 from x lets the pattern stream to the right, away from the
            // source.
            double rough = billow(x - t * 30, y, t, 41), above = billow(x - 2 - t * 30, y - 2.5, t, 41);
            double far = std::hypot(x / 92, y / spread * 0.85);
            return burning(far, rough, rough - above, t);
        });
    });
    album.picture("shockwave", 128, 128, [](Drawing& d) {
        d.fill([](int x, int y) {
            // `rim` is 1 at 58 pixels from the middle and 0 five pixels to either side, so the
            // ring ends at 63, inside the picture. Squaring it softens the ring: at 60 pixels it
            // is 0.6, which gives an opacity of 82. Inside the ring a faint glow grows outward to
            // 26.
            double far = std::hypot(x - 63.5, y - 63.5), rim = 1 - std::abs(far - 58) / 5;
            return rim > 0    ? pixel(LAMP, 7, int(230 * rim * rim))
                   : far < 58 ? pixel(LAMP, 6, int(26 * far / 58))
                              : Pixel{};
        });
    });
});
} // namespace
