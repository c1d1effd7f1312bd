// Small icons for the panels of the hall.
#include "art/Album.h"

namespace {
// Registers small interface pictures under fixed names: a badge, a padlock, a spanner, team
// colours, lenses and tick boxes. They go straight to the album at their own pixel size, without
// the enlargement that upgrade icons get. Pictures that differ only in a state or a number share
// one painter, which captures that value by copy and so does not depend on the loop variable.
const Recipe RECIPE([](Album& album) {
    album.picture("badge", 12, 12, [](Drawing& d) { // a medal on its ribbon
        for (double side : {-1.0, 1.0})
            d.capsule({6 + side * 3, 1, 0}, {6 + side, 5, 0}, 1.1, 1.1, {PLAYER[0], 0});
        d.ball({6, 7.6, 2}, {3.7, 3.7, 2}, {BRASS, 0.12, 0.8});
        d.dot(5, 7, BRASS, 7), d.dot(6, 7, BRASS, 7), d.dot(6, 8, BRASS, 3);
    });
    album.picture("padlock", 9, 11, [](Drawing& d) {
        // The rows are as wide and as many as the picture's 9 by 11 pixels, so a change of size
        // must change both.
        d.stamp(0, 0, BRASS,
                {"..55555..", ".5.....5.", ".5.....5.", ".5.....5.", "555555555", "566666663", "566222663",
                 "566626663", "566626663", "533333333", "........."});
    });
    album.picture("mod", 12, 12, [](Drawing& d) { // a spanner
        d.capsule({3, 9, 1}, {8, 4, 1}, 1.2, 1.2, {STEEL, 0.1, 0.5});
        d.ball({8.6, 3.4, 2}, {2.8, 2.8, 1}, {STEEL, 0.1, 0.5});
        // Cuts the gap of the jaw into the upper right of the head, so it must follow the ball.
        // Only the first pair names its type; the braced ones take theirs from it.
        for (auto [x, y] : {std::pair(9, 1), {10, 1}, {9, 2}, {10, 2}}) d.dot(x, y, STEEL, 0);
    });
    // The bound must match the colours in PLAYER, which is read here at 0 to 3.
    for (int team = 0; team < 4; ++team)
        album.picture("team_color" + std::to_string(team), 14, 14,
                      [=](Drawing& d) { d.ball({7, 7, 0}, {6, 6, 3}, {PLAYER[team], 0.12, 0.5}); });
    for (bool isNear : {false, true}) // a lens
        album.picture(isNear ? "loadout_zoom4" : "loadout_zoom3", 14, 14, [=](Drawing& d) {
            d.capsule({9.5, 9.5, 0}, {12, 12, 0}, 1.2, 1.2, {BARK, 0.1});
            d.ball({6, 6, 1}, {5, 5, 1}, {BRASS, 0.1, 0.4});
            d.ball({6, 6, 4}, {3.8, 3.8, 1}, {WINDOW, -0.1});
            // The bar alone makes a minus; the nearer zoom adds the upright through the same
            // centre, (6, 6), and makes a plus.
            for (int i = 4; i <= 8; ++i) {
                d.dot(i, 6, TEXT, 7);
                if (isNear) d.dot(6, i, TEXT, 7);
            }
        });
    for (bool isOn : {false, true})
        album.picture(isOn ? "tick_on" : "tick_off", 11, 11, [=](Drawing& d) {
            d.fill([](int x, int y) {
                // The 10 is the last row and column of an 11 pixel box and must follow its size.
                bool isEdge = x == 0 || y == 0 || x == 10 || y == 10;
                return isEdge ? pixel(FRAME, 5) : pixel(PANEL, 1);
            });
            // Comes after the fill, which would otherwise cover the tick. It takes columns 2 to 8
            // and rows 2 to 7, clear of the frame.
            if (isOn) d.stamp(2, 2, LAMP, {"......7", ".....77", "7...77.", "77.77..", ".777...", "..7...."});
        });
});
} // namespace
