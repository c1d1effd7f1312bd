// A small Kolv with its cellar and shaft, and the mark that shows where a gadget has its place.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("outline", 44, 44, [](Drawing& d) {
        d.bottom = 27;
        d.ball({22, 27, 0}, {18, 20, 6}, {DOME, -0.12, 0.3});
        d.ball({22, 27, 7}, {10, 13, 1}, {WALL, -0.2});
        d.bottom = 1e9;
        d.slab({{6, 28}, {38, 28}, {38, 34}, {6, 34}}, 2, 1, {WALL, -0.1}, {0, 0, 1});
        d.slab({{18, 34}, {26, 34}, {26, 43}, {18, 43}}, 0, 1, {ROCK, -0.2}, {0, 0, 1});
    });
    album.picture("mark", 9, 9, [](Drawing& d) {
        d.stamp(0, 0, LAMP,
                {"..66666..", ".6.....6.", "6..777..6", "6.77777.6", "6.77777.6", "6.77777.6", "6..777..6",
                 ".6.....6.", "..66666.."});
    });
});
} // namespace
