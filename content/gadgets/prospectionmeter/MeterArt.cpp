// Thin bars in a dark groove, in one colour for each ore and one for chambers. Icons show what an empty bar
// stands for.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("row", 15, 6, [](Drawing& d) {
        d.fill([](int x, int y) {
            return x == 0 || y == 0 || x == 14 || y == 5 ? pixel(FRAME, 2) : pixel(PANEL, 1);
        });
    });
    for (auto [name, material] :
         {std::pair{"iron", IRON}, {"water", WATER}, {"sand", SAND}, {"gadget", BEACON}})
        album.picture(name, 13, 4, [material](Drawing& d) {
            d.fill([=](int, int y) { return pixel(material, y == 0 ? 7 : y == 3 ? 3 : 5); });
        });
    album.picture("iron_mark", 5, 6,
                  [](Drawing& d) { d.stamp(0, 0, IRON, {".....", ".775.", "77655", "76554", ".544."}); });
    album.picture("water_mark", 5, 6, [](Drawing& d) {
        d.stamp(0, 0, WATER, {"..7..", "..7..", ".765.", "77655", "76554", ".554."});
    });
    album.picture("sand_mark", 5, 6, [](Drawing& d) {
        d.stamp(0, 0, SAND, {".....", ".....", "..7..", ".765.", "76655", "....."});
    });
    album.picture("gadget_mark", 5, 6,
                  [](Drawing& d) { d.stamp(0, 0, BEACON, {".777.", "77777", "77276", "77766", ".665."}); });
});
} // namespace
