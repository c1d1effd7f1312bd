// The earth below every land, and the darkness from which monsters come.
#include "art/Album.h"
#include <algorithm>

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("earth", 16, 16, [](Drawing& d) { d.fill([](int, int) { return pixel(EARTH, 1); }); });
    album.picture("gloom", 176, 8, [](Drawing& d) {
        constexpr int STEPS = 10;
        d.fill([&](int x, int y) {
            double dark = double(x) / d.width * (STEPS + 1) + weave(x, y);
            return pixel(SKY, 0, std::clamp(int(dark), 0, STEPS) * 255 / STEPS);
        });
    });
});
} // namespace
