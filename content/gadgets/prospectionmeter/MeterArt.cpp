// Thin bars in the colours of the ores, in a dark groove.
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
});
} // namespace
