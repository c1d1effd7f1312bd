// A copper mast with up to three coils and a glass bulb. Four beads show how many strokes are left, the strip
// in its middle how far it is charged.
#include "art/Album.h"
#include <cmath>

namespace {
constexpr int WIDTH = 28, HEIGHT = 100;
constexpr double MIDDLE = WIDTH / 2.0, BULB_Y = 10;

// Power, from 0 to 1, only brightens the bulb, and strokes only lights beads.
void mast(Drawing& d, double power, int strokes) {
    d.capsule({MIDDLE, 20, 0}, {MIDDLE, HEIGHT - 2.0, 0}, 4.2, 5.4, {BRASS, -0.06, 0.6});
    d.ball({MIDDLE, BULB_Y, 5}, {5.4, 5.8, 4}, {GLASS, -0.1 + power * 0.12, 0.9});
    d.capsule({MIDDLE, 1.5, 6}, {MIDDLE, 4.5, 6}, 0.7, 1.2, {BRASS, 0.1, 0.5});
    // Even beads sit on the left and odd ones on the right, two to a row, with the rows 7 pixels
    // apart. With 3 strokes only the lower right one is dark.
    for (int bead = 0; bead < 4; ++bead)
        d.ball({MIDDLE + (bead % 2 ? 6.5 : -6.5), 34.0 + bead / 2 * 7, 6}, {2, 2, 1.5},
               bead < strokes ? Ink{ENERGY, 0.25, 0, true} : Ink{RUBBER, 0.05, 0.4});
    // The dark slot is 4 by 34 pixels, the size of the "gauge" picture below and of GAUGE_HEIGHT
    // in Spire.cpp. These have to change together.
    for (int y = 30; y < 64; ++y)
        for (int x = 12; x < 16; ++x) d.dot(x, y, RUBBER, 1);
}

void coils(Drawing& d, int count) {
    for (int turn = 0; turn < count; ++turn) {
        // Each coil lies 4 pixels lower than the last and reaches 1 pixel further to both sides.
        double y = 4 + turn * 4.0, half = 6.0 + turn;
        d.capsule({MIDDLE - half, y, 4}, {MIDDLE + half, y, 4}, 1.4, 1.4, {TRIM, 0.05, 0.6});
    }
}

void rays(Drawing& d, double size, double t, int count) {
    d.outlined = false;
    Vec3 middle{d.width / 2.0, d.height / 2.0, 0};
    for (int i = 0; i < count; ++i) {
        double angle = i * 6.283 / count + t;
        Vec3 way{std::cos(angle), std::sin(angle), 0};
        // The inner end starts in the middle and catches up with the outer one at t = 1. For size
        // 26 and t = 0.5 a ray runs from 13 to 18.2 pixels, so the rays fly outwards while they
        // shrink.
        d.capsule(middle + way * (size * t), middle + way * (size * (0.4 + t * 0.6)), 1.6 * (1 - t) + 0.3,
                  0.4, {ENERGY, 0.25 - t * 0.1, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("mast", WIDTH, HEIGHT);
    sheet.animation("off", 1).draw([](Drawing& d, double) { mast(d, 0, 0); });
    sheet.animation("turn_on", 6, 14, Once).draw([](Drawing& d, double t) { mast(d, t, 0); });
    sheet.animation("turn_off", 6, 14, Once).draw([](Drawing& d, double t) { mast(d, 1 - t, 0); });
    // Spire::showState() builds these names from the strokes left, so there must be one for each
    // number up to MOST_LIGHTS.
    for (int strokes = 0; strokes <= 4; ++strokes)
        sheet.animation(std::to_string(strokes), 1).draw([=](Drawing& d, double) { mast(d, 1, strokes); });
    // Column 0 has one coil and column 2 three, in the order in which Spire::showCoils() picks
    // frames.
    album.sheet("coils", WIDTH, 18).grid(3, 1, [](Drawing& d, int column, int) { coils(d, column + 1); });
    album.picture("gauge", 4, 34, [](Drawing& d) {
        d.fill([](int x, int) { return pixel(ENERGY, x == 1 ? 7 : x == 2 ? 6 : 5); });
    });
    album.picture("bulb", 16, 16, [](Drawing& d) {
        d.outlined = false;
        d.ball({8, 8, 0}, {4.4, 4.8, 3}, {ENERGY, 0.3, 0, true});
    });
    album.picture("shine", 64, 64, [](Drawing& d) {
        d.fill([](int x, int y) {
            double far = std::hypot(x - 31.5, y - 31.5) / 31;
            // The light fades with the square of the distance: 230 in the middle, about 57
            // halfway, nothing from the rim on.
            return far < 1 ? pixel(ENERGY, 6, int(230 * (1 - far) * (1 - far))) : Pixel{};
        });
    });
    auto& burst = album.sheet("burst", 56, 56);
    burst.animation("none", 1).draw([](Drawing&, double) {});
    burst.animation("burst", 8, 18, Once).draw([](Drawing& d, double t) {
        // Nothing is drawn at t = 1, where rays() would still leave small dots.
        if (t < 1) rays(d, 26, t, 9);
    });
    auto& splinter = album.sheet("splinter", 16, 16);
    splinter.animation("flying", 2, 16).draw([](Drawing& d, double t) {
        d.capsule({8, 6, 0}, {8, 13 + t * 2, 0}, 2.6, 0.5, {ENERGY, 0.05, 0, true});
        d.ball({8, 5.5, 4}, {2.6, 3, 2}, {ENERGY, 0.3, 0, true});
    });
    splinter.animation("hit", 4, 20, Once).draw([](Drawing& d, double t) {
        if (t < 1) rays(d, 7, t, 5);
    });
    // Traps in all sizes. The second row, with threads, is for traps that also hold monsters.
    album.sheet("trap", 122, 122).grid(15, 2, [](Drawing& d, int column, int row) {
        // Radii run from 4 to 60 in steps of 4, and the largest just fits the 122 pixels.
        double radius = 4 + column * 4;
        d.fill([=](int x, int y) {
            double inward = radius - std::hypot(x - 60.5, y - 60.5);
            // Two sets of diagonals, 12 pixels apart. The != leaves out the points where both
            // meet.
            bool isThread = row == 1 && (x + y) % 12 == 0 != ((x - y + 120) % 12 == 0);
            bool isShine = inward < 5 && x - 60.5 < -radius * 0.4 && y - 60.5 < -radius * 0.4;
            // Tested from the outside inwards, so each limit relies on the ones before it.
            return inward < 0     ? Pixel{}
                   : inward < 1.3 ? pixel(ENERGY, 6, 220)
                   : inward < 3   ? pixel(ENERGY, isShine ? 7 : 5, isShine ? 220 : 90)
                   : isThread     ? pixel(ENERGY, 6, 150)
                                  : pixel(ENERGY, 4, 50);
        });
    });
});
} // namespace
