// Clusters of crystals on a bed of fine sand.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <cmath>

namespace {
void bed(Drawing& d) {
    hangingRock(d, 31, 8);
    rubble(d, 32, 6);
    for (int i = 0; i < 9; ++i)
        d.ball({8 + i * 7.0, 43.5 - 1.2 * std::sin(i * 1.3), -2}, {7, 3, 3},
               {SAND, -0.1 + 0.08 * grain(i, 1, 7)});
}
// A cluster of crystals like a fan. A glint moves over it.
void druse(Drawing& d, double t) {
    for (int i = 0; i < 7; ++i) {
        // The seven crystals spread from -2.75 to -0.41 radians around the upright one at i = 3,
        // and the outermost lose 3 of their length.
        double turn = -2.75 + i * 0.39, size = 9 + 4 * grain(i, 1, 8) - std::fabs(i - 3);
        // side is way turned by a quarter and cut to a fifth, so longer crystals are also wider.
        Vec3 way{std::cos(turn) * size, std::sin(turn) * size, 0}, side{-way.y * 0.2, way.x * 0.2, 0};
        // The sixth power narrows the glint, and the offset of 0.9 passes it along the fan:
        // crystal 3 shines brightest at t = 0.43.
        double shine = std::pow(std::max(0.0, std::cos(t * 6.283 - i * 0.9)), 6);
        Vec3 foot{13, 19, double(3 - std::abs(i - 3))};
        d.slab({foot - side, foot + way * 0.7 - side, foot + way, foot + way * 0.7 + side, foot + side},
               foot.z, 1, {SAND, 0.08 + 0.25 * shine, 0.7}, {std::cos(turn) * 0.5, -0.4, 1});
    }
    d.ball({13, 20, 4}, {8, 3, 3}, {ROCK, 0.05});
}

const Recipe RECIPE([](Album& album) {
    album.picture("bed", 72, 48, bed);
    album.sheet("druse", 26, 24).animation("default", 12, 8).draw(druse);
});
} // namespace
