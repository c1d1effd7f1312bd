// Paints the pictures with which the HUD shows a gadget as a bar: a frame for each level, with the gadget's
// icon below it, and marks for the uses left of its ability.
#pragma once
#include "art/Album.h"
#include <cmath>
#include <numbers>

// Adds a gadget's bar pictures to an album. barHud() paints the frames, rings and marks, and calls
// liquid() for the duration strip. A strip is 19 pixels high, just the inside of the tallest
// frame, with a lighter left column and, from a width of 3, a darker right one.
inline void liquid(Album& album, const char* name, int width, Material material, int tone = 5) {
    album.picture(name, width, 19, [=](Drawing& d) {
        d.fill([=](int x, int) {
            return pixel(material, x == 0 ? tone + 2 : x == width - 1 && width > 2 ? tone - 1 : tone);
        });
    });
}

inline void barHud(Album& album, Material material, std::initializer_list<std::string_view> rows) {
    // An initializer_list doesn't own its elements, so the painters capture this copy instead. The
    // characters are not copied: the texts must outlive the painters.
    std::vector<std::string_view> sign(rows);
    for (int number = 1; number <= 4; ++number) {
        // Level 1 has 7 rows inside, so the frame takes rows 0 to 8, row 9 stays blank and the
        // icon starts at row 10. The height of 17 leaves room for 7 icon rows.
        int filling = 3 + number * 4;
        album.picture("bar" + std::to_string(number), 8, filling + 10, [=](Drawing& d) {
            for (int y = 0; y < filling + 2; ++y)
                for (int x = 1; x < 7; ++x) {
                    bool isEdge = y == 0 || y == filling + 1 || x == 1 || x == 6;
                    d.dot(x, y, PANEL, isEdge ? 0 : 2);
                }
            for (int row = 0; row < int(sign.size()); ++row)
                d.stamp(0, filling + 3 + row, material, {sign[size_t(row)]});
        });
    }
    for (auto [name, light] : {std::pair{"bar_overcharge", LAMP}, {"bar_ability", TEXT}})
        album.sheet(name, 10, 9).animation("default", 4, 10).draw([=](Drawing& d, double t) {
            d.fill([=](int x, int y) {
                double far = std::hypot((x - 4.5) / 5, (y - 3.6) / 4.4),
                       turn = std::atan2(y - 3.6, x - 4.5) / (2 * std::numbers::pi) + t;
                // Keeps a band around the ellipse where `far` is 1 and cuts a gap of 35% into each
                // quarter. The 8 keeps fmod() from negative remainders, as atan2() can bring
                // `turn` down to -0.5 when t is 0.
                if (far < 0.78 || far > 1.1 || std::fmod(turn * 4 + 8, 1) < 0.35) return Pixel{};
                return pixel(light, 7);
            });
        });
    liquid(album, "duration", 2, TEXT);
    album.picture("slot", 8, 2, [](Drawing& d) { d.stamp(1, 0, PANEL, {"222222", "111111"}); });
    album.picture("charge", 8, 2, [=](Drawing& d) { d.stamp(1, 0, material, {"777776", "555554"}); });
}
