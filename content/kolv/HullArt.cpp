/*
 * Paints a Kolv's pictures from the three paint functions of its kind. `paintHull` registers them
 * all; the cracks and the flash first paint the Kolv on a spare drawing and use its alpha as a
 * stencil, so that nothing shows outside its shape. Cracks are chains of tapering pieces, and each
 * pixel asks how deep it lies in the nearest of them.
 */
#include "content/kolv/HullArt.h"
#include <algorithm>
#include <cmath>

namespace {
struct Crack {
    double x, y, toX, toY, wide, narrow;
    // How many pixels a place lies inside the crack. Below 0 it lies outside.
    double depth(double atX, double atY) const {
        double dx = toX - x, dy = toY - y;
        // The share of the way along the piece that is closest to the place, held between its
        // ends. The piece must have a length, or this divides by 0.
        double t = std::clamp(((atX - x) * dx + (atY - y) * dy) / (dx * dx + dy * dy), 0.0, 1.0);
        return std::lerp(wide, narrow, t) - std::hypot(atX - x - dx * t, atY - y - dy * t);
    }
};

// Stars of jagged cracks all over the hull, so that there is one wherever it is hit.
std::vector<Crack> stars(int width, int height) {
    constexpr int CRACK_SPACING = 21, RAYS = 4, BENDS = 3;
    std::vector<Crack> all;
    for (int row = 0; row * CRACK_SPACING < height; ++row)
        for (int column = 0; column * CRACK_SPACING < width; ++column) {
            // Numbers the stars for `grain`. It is unique up to 40 columns; a width of 192 gives
            // 10.
            int star = row * 40 + column;
            double x = (column + 0.2 + 0.6 * grain(star, 0, 43)) * CRACK_SPACING,
                   y = (row + 0.2 + 0.6 * grain(star, 0, 44)) * CRACK_SPACING;
            for (int ray = 0; ray < RAYS; ++ray) {
                double angle = (ray + grain(star, ray, 45) * 0.7) * 6.283 / RAYS, fromX = x, fromY = y;
                double step = 4.5 + grain(star, ray, 46) * 3.5, wide = 1.1 + grain(star, 1, 47) * 1.1;
                for (int bend = 0; bend < BENDS; ++bend) {
                    double turn = angle + (grain(star, ray * 8 + bend, 48) - 0.5) * 1.7;
                    double toX = fromX + std::cos(turn) * step, toY = fromY + std::sin(turn) * step;
                    // Each piece begins as wide as the last one ended: 1, 0.72, 0.44 and finally
                    // 0.17 of the full width.
                    all.push_back(
                        {fromX, fromY, toX, toY, wide * (1 - bend / 3.6), wide * (1 - (bend + 1) / 3.6)});
                    fromX = toX, fromY = toY;
                }
            }
        }
    return all;
}
} // namespace

void cracksOf(Drawing& d, const HullPaint& hull) {
    Drawing whole(d.width, d.height);
    hull(whole);
    auto covered = whole.develop();
    std::vector<Crack> cracks = stars(d.width, d.height);
    auto depth = [&](int x, int y) {
        double most = -1e9;
        for (const Crack& crack : cracks) most = std::max(most, crack.depth(x, y));
        return most;
    };
    d.fill([&](int x, int y) {
        if (covered[size_t(y * d.width + x)].alpha == 0) return Pixel{};
        if (double deep = depth(x, y); deep > 0)
            // Where a crack is deepest, embers glow in it.
            return deep > 1.2 ? pixel(FIRE, deep > 1.7 ? 4 : 2) : pixel(PLATE, 0);
        // A pixel outside the cracks whose upper left neighbour is inside gets a rim, so the rim
        // runs along the lower right of each crack.
        return depth(x - 1, y - 1) > 0 ? pixel(PLATE, 6, 150) : Pixel{};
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
        // The glow reaches 22 pixels below the ground line in the middle, but only 6 at x = 90.
        double under = 22 - 16 * std::pow(x / 90, 4) - y; // height above the lower edge of the glow
        if (under < 0 || x > 94) return Pixel{};
        double tongue = noise(px / 7.0, py / 13.0 + t * 4, 51, 1000, 4);
        // Heat is 1 at the lower edge and falls to 0 at the height `reach`, which grows towards
        // the sides from x = 66 on.
        double reach = (22 + side * 92) * (0.35 + tongue), heat = 1 - under / reach;
        heat -= std::pow(std::max(0.0, x - 74) / 20, 2); // the glow gets weaker at its sides
        // This floor of 0.3 stays under the 0.32 that covered pixels need, so it fills only gaps
        // beside the painted Kolv.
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
    // The fire comes last, as `burning` reads what is already painted to tell the Kolv from the
    // air.
    album.sheet("flying", SIZE, SIZE).animation("default", 6, 14).draw([=](Drawing& d, double t) {
        shutters(d);
        hull(d);
        burning(d, t, GROUND);
    });
}
