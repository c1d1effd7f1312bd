// What falls, drifts and flies in the air. All of it lets the land show through.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int BANK = 512, BANK_HIGH = 96, DUST = 512, DUST_HIGH = 300;

// Thick at the ground, in rags above; closed sideways.
Pixel bank(int x, int y) {
    double high = double(y) / BANK_HIGH;
    double rags = noise(x / 64.0, y / 18.0, 5, BANK / 64) * 0.65 + noise(x / 16.0, y / 7.0, 6, BANK / 16) * 0.35;
    double thick = std::clamp((rags - 0.75 + high * 0.85) * 1.5, 0.0, 1.0) * std::min(1.0, (1 - high) * 7);
    int steps = int(thick * 5 + weave(x, y) * 0.6);
    return steps <= 0 ? Pixel{} : pixel(HAZE, 4 + steps / 2, 22 * steps);
}
// Long streaks, denser below.
Pixel dust(int x, int y) {
    double high = double(y) / DUST_HIGH;
    double streak = noise(x / 64.0, y / 4.0, 11, DUST / 64) * 0.6 + noise(x / 128.0, y / 40.0, 12, DUST / 128) * 0.4;
    double thick = std::clamp((streak - 0.62 + high * 0.3) * 2.4, 0.0, 1.0) * std::min(1.0, high * 4);
    int steps = int(thick * 4 + weave(x, y) * 0.5);
    return steps <= 0 ? Pixel{} : pixel(SAND, 3 + steps, 20 * steps);
}
void tornado(Drawing& d, double t) {
    constexpr double TURN = 2 * std::numbers::pi;
    d.fill([&](int x, int y) {
        double high = 1 - double(y) / d.height, wide = 3 + 27 * high * high;
        double middle = d.width / 2.0 + std::sin(high * 5 + t * TURN) * 4 * (1 - high);
        double across = (x + 0.5 - middle) / wide;
        if (std::abs(across) > 1) return Pixel{};
        double band = std::sin((high * 9 + std::asin(across) / 2.2 + t * 2) * TURN / 2);
        int tone = 3 + int(band * 1.4 + weave(x, y)) - int(std::abs(across) * 2);
        return pixel(EARTH, std::max(tone, 1), int(170 * std::min(1.0, (1 - high) * 5)));
    });
}
void disc(Drawing& d, Material material, int tone, int alpha) {
    double middle = (d.width - 1) / 2.0;
    d.fill([&](int x, int y) {
        double far = std::hypot(x - middle, y - (d.height - 1) / 2.0) / (middle + 0.6);
        return far > 1 ? Pixel{} : pixel(material, tone, int(alpha * (1 - far * far * 0.8)));
    });
}

const Recipe RECIPE([](Album& album) {
    album.picture("drop", 4, 13, [](Drawing& d) {
        d.fill([](int x, int y) { return x == 3 - y * 3 / 12 ? pixel(WATER, 5, 40 + y * 8) : Pixel{}; });
    });
    album.picture("acid", 3, 6, [](Drawing& d) {
        d.fill([](int x, int y) {
            bool inside = y > 2 ? x < 3 : x == 1;
            return inside ? pixel(SLIME, x == 0 && y == 4 ? 7 : 5, y < 2 ? 120 : 210) : Pixel{};
        });
    });
    album.picture("steam", 13, 9, [](Drawing& d) { disc(d, SLIME, 6, 90); });
    album.picture("flake", 3, 3, [](Drawing& d) {
        d.fill([](int x, int y) { return pixel(BONE, 7, x == 1 || y == 1 ? 220 : 70); });
    });
    album.picture("flakefar", 1, 1, [](Drawing& d) { d.fill([](int, int) { return pixel(BONE, 6, 190); }); });
    album.picture("mote", 5, 5, [](Drawing& d) {
        disc(d, MUSHROOM, 6, 130);
        d.dot(2, 2, pixel(LAMP, 7, 255));
    });
    album.picture("meteor", 46, 5, [](Drawing& d) {
        d.fill([](int x, int y) {
            double along = x / 45.0, wide = 0.4 + along * 2.1;
            if (std::abs(y - 2) > wide) return Pixel{};
            return pixel(FIRE, 2 + int(along * 5.6) - std::abs(y - 2) / 2, int(255 * along * along));
        });
    });
    album.picture("bank", BANK, BANK_HIGH, [](Drawing& d) { d.fill(bank); });
    album.picture("dust", DUST, DUST_HIGH, [](Drawing& d) { d.fill(dust); });
    album.sheet("tornado", 66, 130).animation("turn", 8, 12).draw(tornado);
});
} // namespace
