// The shield's power cells: glass between two rods, taller with each level, in the style of each Kolv. The
// filling is a separate picture, so that it can sink. Also the shield's pictures for the HUD.
#include "content/gadgets/BarArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int WIDTH = 28, HEIGHT = 32, LEVELS = 3;
// Both are shared by the glass, its frame and the sparks. The bottom stays fixed, so a higher
// level moves the upper edge: for TUBE it lies at 14, 11 and 8.
constexpr double MIDDLE = WIDTH / 2.0, GLASS_BOTTOM = 24;

// Measures of one kind of glass. `filling` and `empty` both ask `covers`, so the liquid and the
// glass behind it have the same outline.
struct Glass {
    const char* name;
    int width, least, more; // pixels; `more` is the growth with each level
    double round;           // radius of the upper corners
    // Levels count from 1, so the first has the height `least`: TUBE is 10, 13 and 16 pixels high.
    int height(int level) const { return least + (level - 1) * more; }
    bool covers(int x, int y, int level) const { // x and y count from the glass's upper left corner
        // Measures from the pixel's centre, and lets the upper edge fall by one pixel per column
        // toward the sides. With width 8 and round 3, column 0 has top 2.5 and starts at row 3,
        // column 1 starts at row 2, and column 3 at row 0.
        double off = std::abs(x + 0.5 - width / 2.0), top = std::max(0.0, off - width / 2.0 + round);
        return x >= 0 && x < width && y >= top && y < height(level);
    }
};
constexpr Glass TUBE{"batterie-load", 6, 10, 3, 1}, BLADE{"batterie-sword-load", 4, 12, 3, 2},
    BULB{"batterie-tesla-load", 8, 9, 2, 3};

// Makes one picture per level, named by the glass and the level, such as "batterie-load1", and
// just as big as the glass. The drawing function holds its own copy of `glass`, so it doesn't
// depend on the temporary list that the recipe loops over.
void filling(Album& album, const Glass& glass) {
    for (int level = 1; level <= LEVELS; ++level)
        album.picture(glass.name + std::to_string(level), glass.width, glass.height(level), [=](Drawing& d) {
            d.fill([=](int x, int y) {
                if (!glass.covers(x, y, level)) return Pixel{};
                bool isBubble = grain(x, y, level) > 0.88;
                // A bubble wins over the shading; otherwise the right edge is darker and column 1
                // is a bright streak.
                return pixel(ENERGY, isBubble ? 7 : x == glass.width - 1 ? 4 : x == 1 ? 7 : 5);
            });
        });
}

// Moves the glass's own coordinates into the cell: TUBE at level 1 has its upper left corner at
// 11, 14. The reflection in column 1 is broken into dashes, two rows out of five.
void empty(Drawing& d, const Glass& glass, int level) {
    int left = int(MIDDLE) - glass.width / 2, top = int(GLASS_BOTTOM) - glass.height(level);
    for (int y = 0; y < glass.height(level); ++y)
        for (int x = 0; x < glass.width; ++x)
            if (glass.covers(x, y, level)) d.dot(left + x, top + y, ENERGY, x == 1 && y % 5 < 2 ? 2 : 0);
}

void frame(Drawing& d, const Glass& glass, int level) {
    double half = glass.width / 2.0, top = GLASS_BOTTOM - glass.height(level);
    for (double side : {-1.0, 1.0})
        d.capsule({MIDDLE + side * (half + 2), top, 2}, {MIDDLE + side * (half + 2), GLASS_BOTTOM, 2}, 1.1,
                  1.1, {STEEL, 0.02, 0.5});
    d.capsule({MIDDLE - half - 1.5, top - 1.2, 5}, {MIDDLE + half + 1.5, top - 1.2, 5}, 1.5, 1.5,
              {TRIM, 0.04, 0.4});
    d.slab({{MIDDLE - half - 4, GLASS_BOTTOM},
            {MIDDLE + half + 4, GLASS_BOTTOM},
            {MIDDLE + half + 5.5, GLASS_BOTTOM + 6},
            {MIDDLE - half - 5.5, GLASS_BOTTOM + 6}},
           4, 1.4, {PLATE, 0, 0.4}, {0, -0.3, 1});
    // One lamp per level, two pixels apart and centred by the start at MIDDLE - level: level 3
    // lights x = 11, 13 and 15.
    for (int lamp = 0; lamp < level; ++lamp)
        d.dot(int(MIDDLE) - level + lamp * 2, int(GLASS_BOTTOM) + 3, LAMP, 7);
}

// `trait` adds what is special to one Kolv's cell. It gets the upper edge of the glass, so that
// the ornament follows the glass as it rises with the level.
void battery(Album& album, const char* name, const Glass& glass, void (*trait)(Drawing& d, double top)) {
    album.sheet(name, WIDTH, HEIGHT).animation("default", LEVELS).draw([=](Drawing& d, double t) {
        // Each frame is a level, not a moment: t = 0, 1/3 and 2/3 give 1, 2 and 3. The added half
        // keeps a product just below a whole number from losing a level.
        int level = 1 + int(t * LEVELS + 0.5);
        trait(d, GLASS_BOTTOM - glass.height(level));
        frame(d, glass, level);
        empty(d, glass, level);
    });
}

// Bolts that leap from rod to rod, higher with each level.
void sparks(Drawing& d, int level, double t) {
    d.outlined = false;
    double high = TUBE.height(level) + 2;
    for (int bolt = 0; bolt < 3; ++bolt) {
        // The bolts are a third of a cycle apart, and fmod sends each back to the bottom: bolt 2
        // at t = 0.5 is at 0.17 of the height.
        double at = std::fmod(t + bolt / 3.0, 1), y = GLASS_BOTTOM - at * high;
        Vec3 last{MIDDLE - 6, y, 6};
        for (int i = 1; i <= 4; ++i) {
            // Four pieces of 3 pixels cross from x = 8 to 20. The last point gets no jitter, so a
            // bolt ends at the height where it began. The frame's number goes into the grain,
            // which gives each frame another zigzag.
            Vec3 next{MIDDLE - 6 + i * 3, y + (i < 4 ? (grain(i, int(t * 6 + 0.5), bolt) - 0.5) * 5 : 0), 6};
            d.capsule(last, next, 0.7, 0.7, {LAMP, 0.28 - at * 0.1, 0, true});
            last = next;
        }
    }
}

const Recipe RECIPE([](Album& album) {
    for (auto& glass : {TUBE, BLADE, BULB}) filling(album, glass);
    battery(album, "batterie_laser_sheet", TUBE, [](Drawing& d, double top) {
        for (double y = top + 3; y < GLASS_BOTTOM; y += 4)
            d.capsule({MIDDLE - 7, y, 0}, {MIDDLE + 7, y, 0}, 1, 1, {TRIM, -0.1, 0.3});
    });
    battery(album, "batterie_arty_sheet", TUBE, [](Drawing& d, double top) {
        for (double side : {-1.0, 1.0})
            d.ball({MIDDLE + side * 7.5, (top + GLASS_BOTTOM) / 2, 0}, {3, (GLASS_BOTTOM - top) / 2, 3},
                   {BRASS, -0.04, 0.5});
    });
    battery(album, "batterie_sword_sheet", BLADE, [](Drawing& d, double top) {
        d.slab({{MIDDLE, top - 6},
                {MIDDLE + 6, top + 4},
                {MIDDLE + 4, GLASS_BOTTOM},
                {MIDDLE - 4, GLASS_BOTTOM},
                {MIDDLE - 6, top + 4}},
               0, 1.4, {STEEL, 0, 0.6}, {-0.2, 0, 1});
    });
    battery(album, "batterie_tesla_sheet", BULB, [](Drawing& d, double top) {
        d.ring({MIDDLE, top - 2, 4}, {7, 2.4}, 1.3, {BRASS, 0.05, 0.5});
        d.ball({MIDDLE, top - 4.4, 6}, {2.4, 2.4, 2}, {STEEL, 0.1, 0.6});
    });
    auto& overcharge = album.sheet("batterie_overcharge", WIDTH, HEIGHT);
    for (int level = 1; level <= LEVELS; ++level)
        overcharge.animation(std::to_string(level), 6, 14).draw([=](Drawing& d, double t) {
            sparks(d, level, t);
        });

    barHud(album, ENERGY, {".566664.", ".556644.", ".455443.", "..4443..", "...33..."});
    liquid(album, "strength", 4, ENERGY), liquid(album, "extra", 4, LAMP);

    album.sheet("splash", 24, 24).animation("splash", 6, 20, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int i = 0; i < 7; ++i) {
            // Every drop gets a random angle within its own seventh of the circle, so they look
            // irregular but don't all fly to one side.
            double angle = (i + grain(i, 1, 4)) * TURN / 7, far = 2 + t * (7 + grain(i, 2, 4) * 3),
                   size = 1.6 * (1 - t);
            // The drops shrink as they fly; below this size, from about t = 0.81, they are left
            // out.
            if (size > 0.3)
                d.capsule({12 + std::cos(angle) * far * 0.6, 12 + std::sin(angle) * far * 0.6, 0},
                          {12 + std::cos(angle) * far, 12 + std::sin(angle) * far, 0}, size * 0.5, size,
                          {ENERGY, 0.28, 0, true});
        }
    });
});
} // namespace
