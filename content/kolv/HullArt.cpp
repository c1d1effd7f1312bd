#include "content/kolv/HullArt.h"
#include <algorithm>
#include <cmath>

void cracksOf(Drawing& d, const HullPaint& hull) {
    Drawing whole(d.width, d.height);
    hull(whole);
    auto covered = whole.develop();
    auto gap = [](double x, double y) { // from the nearest edge between two shards
        double first = 1e9, second = 1e9;
        x += noise(x / 5, y / 5, 41) * 6, y += noise(x / 5, y / 5, 42) * 6;
        for (int j = -1; j <= 1; ++j)
            for (int i = -1; i <= 1; ++i) {
                int cx = int(std::floor(x / 15)) + i, cy = int(std::floor(y / 15)) + j;
                double far = std::hypot((cx + grain(cx, cy, 43)) * 15 - x, (cy + grain(cx, cy, 44)) * 15 - y);
                second = std::min(second, std::max(first, far)), first = std::min(first, far);
            }
        return second - first;
    };
    d.fill([&](int x, int y) {
        if (covered[size_t(y * d.width + x)].alpha == 0) return Pixel{};
        if (gap(x, y) < 1.5) return pixel(PLATE, 0);
        return gap(x - 1, y - 1) < 1.5 ? pixel(PLATE, 6, 150) : Pixel{};
    });
}

void flashOf(Drawing& d, const HullPaint& paint) {
    Drawing whole(d.width, d.height);
    paint(whole);
    auto covered = whole.develop();
    d.fill([&](int x, int y) { return covered[size_t(y * d.width + x)].alpha ? pixel(TEXT, 7) : Pixel{}; });
}

void burning(Drawing& d, double t, int ground) {
    auto covered = d.develop();
    d.fill([&](int px, int py) {
        double x = std::abs(px + 0.5 - d.width / 2), y = py + 0.5 - ground, side = std::max(0.0, x - 66) / 24;
        double under = 22 - 16 * std::pow(x / 90, 4) - y; // above the lowest glow
        if (under < 0 || x > 94) return Pixel{};
        double tongue = noise(px / 7.0, py / 13.0 + t * 4, 51, 1000, 4);
        double reach = (22 + side * 92) * (0.35 + tongue), heat = 1 - under / reach;
        heat -= std::pow(std::max(0.0, x - 74) / 20, 2); // its sides are torn to shreds
        if (y > -1 && x < 80) heat = std::max(heat, 0.3);
        bool solid = covered[size_t(py * d.width + px)].alpha > 0;
        if (heat < (solid ? 0.32 : 0.04)) return Pixel{};
        return pixel(FIRE, 2 + int(heat * 6.5), heat < 0.2 ? 170 : 255);
    });
}

void closeShutters(Drawing& d, double half, double high, int ground) {
    double middle = d.width / 2.0;
    for (double y = ground - high; y < ground; y += 7)
        d.slab({{middle - half, y}, {middle + half, y}, {middle + half, y + 7}, {middle - half, y + 7}}, 0,
               1.2, {PLATE, -0.2, 0.2}, {0, -0.3, 1});
}

void paintHull(Album& album, const HullPaint& hull, const HullPaint& hall, const HullPaint& shutters) {
    constexpr int SIZE = 192, GROUND = 112;
    album.picture("background", SIZE, SIZE, hall);
    album.picture("foreground", SIZE, SIZE, hull);
    album.picture("cracks", SIZE, SIZE, [=](Drawing& d) { cracksOf(d, hull); });
    album.picture("flash", SIZE, SIZE,
                  [=](Drawing& d) { flashOf(d, [&](Drawing& whole) { hull(whole), hall(whole); }); });
    album.sheet("flying", SIZE, SIZE).animation("default", 6, 14).draw([=](Drawing& d, double t) {
        shutters(d);
        hull(d);
        burning(d, t, GROUND);
    });
}
