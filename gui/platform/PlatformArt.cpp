// Icons for the systems that people play on. They show plain devices, never a maker's logo.
#include "art/Album.h"

namespace {
using Rows = std::initializer_list<std::string_view>;

const Recipe RECIPE([](Album& album) {
    auto sign = [&](const std::string& name, Rows rows) {
        std::vector<std::string> lines(rows.begin(), rows.end());
        album.picture("Platform_icon_" + name, 11, 11, [=](Drawing& d) {
            for (int y = 0; y < int(lines.size()); ++y) d.stamp(0, y + 1, TEXT, {lines[size_t(y)]});
        });
    };
    // The icon of an unknown system is a person.
    sign("non_defined", {"....666....", "...66666...", "...66666...", "....666....", "...........",
                         "..6666666..", ".666666666.", ".666666666."});
    // a computer: a screen on its foot
    sign("Steam", {"66666666666", "6.........6", "6.........6", "6.........6", "6.........6", "66666666666",
                   "....666....", "..6666666.."});
    // a console: a flat box
    sign("PlayStation", {"...........", "...........", ".666666666.", "66666666666", "6..66666666",
                         "66666666666", ".666666666.", ".6.......6."});
    // a console: a tall box
    sign("Xbox", {"..6666666..", "..6.....6..", "..6.666.6..", "..6.....6..", "..6.....6..", "..6..6..6..",
                  "..6.....6..", "..6666666.."});
    // a handheld device: a small screen between two handles
    sign("Switch", {"...........", "66666666666", "6.6.....6.6", "666.....666", "666.....666", "6.6.....6.6",
                    "66666666666", "..........."});
});
} // namespace
