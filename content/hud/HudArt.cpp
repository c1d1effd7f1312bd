// Pictures of the HUD: the frame around its elements, bars, digits and the icon of the waves. Each pixel here
// is 4 x 4 pixels large on the screen.
#include "art/Album.h"
#include "content/hud/NumberArt.h"
#include <algorithm>
#include <cmath>

namespace {
// A piece of the frame where four cells meet. `taken` has a bit for each taken cell, clockwise from the upper
// left. The frame lies outside the cells, so elements can use their whole area.
void corner(Drawing& d, int taken) {
    constexpr int MIDDLE = 3;
    auto isTaken = [=](int x, int y) { return taken >> (y < MIDDLE ? x >= MIDDLE : x < MIDDLE ? 3 : 2) & 1; };
    auto distance = [&](int x, int y) { // from a pixel to the nearest taken cell, with rounded corners
        double least = 9;
        for (int u = 0; u < 2 * MIDDLE; ++u)
            for (int v = 0; v < 2 * MIDDLE; ++v)
                if (isTaken(u, v)) least = std::min(least, std::hypot(u - x, v - y));
        return least;
    };
    d.fill([&](int x, int y) {
        double away = distance(x, y);
        return away == 0    ? pixel(PANEL, 1, 235)
               : away < 1.9 ? pixel(PANEL, 4)
               : away < 2.5 ? pixel(PANEL, 0)
                            : Pixel{};
    });
}

const Recipe RECIPE([](Album& album) {
    album.sheet("border", 6, 6).grid(4, 4, [](Drawing& d, int column, int row) {
        int number = row * 4 + column + 1;
        if (number < 15) corner(d, number);
        if (number == 16) corner(d, 15);
    });
    album.sheet("digits", 4, 6).grid(10, 1, [](Drawing& d, int column, int) {
        number(d, 0, 0, char('0' + column), TEXT, 6);
    });
    // Colours of bars, in the order of HudElement::Fill.
    album.sheet("fills", 4, 7).grid(7, 1, [](Drawing& d, int column, int) {
        constexpr Pixel FILLS[] = {pixel(PANEL, 0),  pixel(PANEL, 2), pixel(WARNING, 4), pixel(SAND, 5),
                                   pixel(COBALT, 5), pixel(PANEL, 4), pixel(FRAME, 4)};
        d.fill([&](int, int y) {
            Pixel fill = FILLS[column];
            if (column > 1) fill.column += (y < 2) - (y > 5);
            return fill;
        });
    });
    album.picture("heart", 10, 10, [](Drawing& d) {
        d.stamp(0, 1, WARNING,
                {".000.000..", "0554.5430.", "0565554430", "0555544330", "0455443320", ".04443320.",
                 "..033320..", "...0320...", "....00...."});
    });
    album.sheet("ores", 7, 6).grid(3, 1, [](Drawing& d, int column, int) {
        constexpr Material ORES[] = {IRON, WATER, SAND};
        std::initializer_list<std::string_view> forms[] = {
            {".......", "..466..", ".45664.", ".34553.", "..333.."},
            {".......", "...6...", "..465..", ".44553.", "..343.."},
            {
                ".......",
                "...56..",
                ".46554.",
                ".345433",
                ".......",
            },
        };
        d.stamp(0, 0, ORES[column], forms[column]);
    });
});
} // namespace
