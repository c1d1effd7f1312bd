// Four bright strokes circle what a cave asks for.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    album.sheet("wanted", 24, 24).animation("default", 12, 10).draw([](Drawing& d, double t) {
        constexpr double QUARTER_TURN = 1.5708;
        for (int i = 0; i < 4; ++i) {
            double from = (i + t) * QUARTER_TURN;
            d.ring({12, 12, 0}, {9.5, 9.5}, 0.8, {TEXT, 0.3, 0, true}, from, from + 0.8);
        }
    });
});
} // namespace
