// Pale worms in a tile: each way runs from one hole to another.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int TILE = 24;
constexpr double WORM_LENGTH_SHARE = 0.55; // of its way through the tile

// A curve that starts at `from`, ends at `to` and is only pulled towards `bend`. Half of the first
// way lies at (11.75, 4.5), not at (13, 1).
struct Way {
    Vec3 from, bend, to;
    Vec3 at(double share) const {
        double rest = 1 - share;
        return from * (rest * rest) + bend * (2 * rest * share) + to * (share * share);
    }
};
constexpr Way WAYS[] = {{{4, 6, 0}, {13, 1, 0}, {17, 10, 0}},
                        {{20, 15, 0}, {13, 9, 0}, {6, 14, 0}},
                        {{7, 20, 0}, {13, 13, 0}, {18, 21, 0}},
                        {{19, 4, 0}, {21, 12, 0}, {12, 16, 0}}};

void hole(Drawing& d, Vec3 at) { d.ball(at, {2.4, 1.9, 0.5}, {EARTH, -0.5, 0}); }

// A worm. Only the part of its body between the two holes is drawn.
void worm(Drawing& d, const Way& way, double head, double t) {
    hole(d, way.from), hole(d, way.to);
    constexpr int PIECES = 10;
    for (int i = 0; i < PIECES; ++i) {
        double share = head - WORM_LENGTH_SHARE * i / PIECES;
        // These pieces are still in the first hole or already in the second. With the head at
        // 0.16, only the first three pieces show.
        if (share < 0 || share > 1) continue;
        double ripple = 0.25 * std::sin(t * 12 + i * 1.3), thick = i == 0 ? 1.9 : 1.6 + ripple;
        Vec3 at = way.at(share);
        d.ball({at.x, at.y, 3.0 - i * 0.1}, {thick, thick, 1.4}, {BONE, i % 2 ? 0.02 : 0.14, 0.4});
    }
    if (head > 0.05 && head < 1) d.dot(int(way.at(head).x), int(way.at(head).y), EARTH, 0);
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("worms", TILE, TILE);
    for (size_t slot = 0; slot < std::size(WAYS); ++slot) {
        std::string name = "pos" + std::to_string(slot + 1);
        // The functions keep this reference, which stays valid as long as the program runs, since
        // WAYS is static.
        const Way& way = WAYS[slot];
        sheet.animation(name + "_idle", 8, 5).draw([&way](Drawing& d, double t) {
            worm(d, way, 0.16 + 0.05 * std::sin(t * 2 * std::numbers::pi), t);
        });
        sheet.animation(name + "_pass", 14, 12, Once).draw([&way](Drawing& d, double t) {
            // The head runs on to 1.55, beyond the exit, so that the tail vanishes as well: the
            // last piece ends at 1.055.
            worm(d, way, 0.16 + t * (1 + WORM_LENGTH_SHARE - 0.16), t);
        });
        sheet.animation(name + "_peek", 12, 10, Once).draw([&way](Drawing& d, double t) {
            // The head goes out to 0.61 and back to 0.16, around which the idle worm sways.
            worm(d, way, 0.16 + 0.45 * std::sin(t * std::numbers::pi), t);
        });
    }
});
} // namespace
