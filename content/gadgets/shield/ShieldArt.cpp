// The shield over a Kolv, in a picture as large as the Kolv's own, with the ground line at y = 112. A higher
// shield, for towers, stands deeper in its picture. The shield fades as it gets weaker, so the pictures
// themselves are nearly solid at the rim and thin inside.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int SIZE = 192;
constexpr double HALF_WIDTH = 89, RIM_DISTANCE = 5;
constexpr int LEVELS = 4;

struct Dome {
    const char* suffix; // end of the picture's name
    double height;
    int ground; // y of the ground line in the picture
    // Distance from the middle of the dome as a share: 0 in the middle, 1 on the rim.
    double out(double x, double up) const {
        return std::pow(std::pow(std::abs(x) / HALF_WIDTH, 2.3) + std::pow(std::max(0.0, up) / height, 2.3),
                        1 / 2.3);
    }
};
constexpr Dome DOMES[] = {{"", 107, 112}, {"_high", 148, 152}};

// A honeycomb bent over the dome: 0 on its seams, 1 in the middle of each cell.
double comb(double x, double up, double out) {
    double bulge = 1 + 0.45 * std::pow(out, 3), u = x * bulge / 14, v = up * bulge / 12.1;
    auto to = [&](double cu, double cv) { return std::hypot((u - cu) * 1.0, (v - cv) * 0.866); };
    double first = 1e9, second = 1e9;
    for (int row = int(std::floor(v)) - 1; row <= int(std::floor(v)) + 2; ++row)
        for (int i = int(std::floor(u)) - 1; i <= int(std::floor(u)) + 2; ++i) {
            double far = to(i + (row & 1) * 0.5, row);
            second = std::min(second, std::max(first, far)), first = std::min(first, far);
        }
    return second - first;
}

// Paints a dome. `seams` says how much of the honeycomb is visible, 0 to 1. `moreRims` adds rims inside the
// first one.
void paint(Drawing& d, const Dome& dome, Material light, double seams, double thick, double glow,
           int moreRims = 0) {
    d.fill([=](int px, int py) {
        double x = px + 0.5 - SIZE / 2.0, up = dome.ground - py - 0.5, far = dome.out(x, up);
        if (up < 0 || far > 1) return Pixel{};
        double rim = 1 - (1 - far) * HALF_WIDTH / thick;
        if (rim > 0.55) return pixel(light, 7, 235);
        if (rim > 0) return pixel(light, 6, int(120 + rim * 160));
        double behind = (1 - far) * HALF_WIDTH - thick, number = std::floor(behind / RIM_DISTANCE);
        if (number < moreRims && behind - number * RIM_DISTANCE > RIM_DISTANCE - 2)
            // Half transparent, so that the hull stays visible.
            return pixel(light, 7, int(180 - number * 40));
        double sheen = std::exp(-std::pow((x + up * 0.55 + 4) / 9, 2)) * (far > 0.72 ? 1 : 0.25);
        if (comb(x, up, far) < 0.09 && seams > 0) return pixel(light, 6, int(seams * (40 + 150 * far * far)));
        return pixel(light, 5, int(std::clamp(glow * (12 + 70 * std::pow(far, 5)) + sheen * 70, 0.0, 200.0)));
    });
}

void spark(Drawing& d, double t) {
    Vec3 last{2, d.height / 2.0, 0};
    d.outlined = false;
    for (int i = 1; i <= 8; ++i) {
        Vec3 next{2 + i * (d.width - 4) / 8.0,
                  d.height / 2.0 + (i < 8 ? (grain(i, int(t * 5 + 0.5), 4) - 0.5) * 11 : 0), 0};
        d.capsule(last, next, 1.1, 1.1, {ENERGY, 0.25, 0, true});
        last = next;
    }
}

// Mirror plates that run around the dome.
void plates(Drawing& d, const Dome& dome, double t) {
    d.fill([=](int px, int py) {
        double x = px + 0.5 - SIZE / 2.0, up = dome.ground - py - 0.5, far = dome.out(x, up);
        if (up < 0 || far > 1 || far < 0.86) return Pixel{};
        double turn = std::atan2(up, x) / std::numbers::pi * 11 + t, part = turn - std::floor(turn);
        if (part < 0.12) return Pixel{};
        return pixel(PORTAL, far > 0.975 || far < 0.88 ? 7 : part < 0.5 ? 6 : 4, far > 0.975 ? 255 : 170);
    });
}

const Recipe RECIPE([](Album& album) {
    for (const Dome& dome : DOMES) {
        auto picture = [&](const std::string& name, Material light, double seams, double thick, double glow) {
            album.picture(name + dome.suffix, SIZE, SIZE,
                          [=](Drawing& d) { paint(d, dome, light, seams, thick, glow); });
        };
        album.sheet(std::string("shield") + dome.suffix, SIZE, SIZE)
            .animation("default", LEVELS)
            .draw([=](Drawing& d, double t) {
                int level = int(t * LEVELS + 0.5);
                paint(d, dome, ENERGY, 0.8, 4, 1 + 0.15 * level, level);
            });
        picture("overcharge", LAMP, 1, 6, 1.3);
        picture("invulnerable", RELIC, 0.5, 9, 2.6);
        album.sheet(std::string("reflect") + dome.suffix, SIZE, SIZE)
            .animation("default", 8, 14)
            .draw([=](Drawing& d, double t) { plates(d, dome, t); });
    }
    album.sheet("arc", 64, 16).animation("default", 5, 20).draw(spark);
    album.sheet("blast", 32, 32).animation("default", 6, 20, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int i = 0; i < 6; ++i) {
            double angle = i * TURN / 6 + 0.4, near = 2 + t * 9, far = 7 + t * 7;
            Vec3 bend{16 + std::cos(angle + 0.3) * (near + far) / 2,
                      16 + std::sin(angle + 0.3) * (near + far) / 2, 0};
            double size = 1.5 * (1 - t * 0.7);
            d.capsule({16 + std::cos(angle) * near, 16 + std::sin(angle) * near, 0}, bend, size, size,
                      {ENERGY, 0.25, 0, true});
            d.capsule(bend, {16 + std::cos(angle) * far, 16 + std::sin(angle) * far, 0}, size, 0.5,
                      {ENERGY, 0.1, 0, true});
        }
    });
});
} // namespace
