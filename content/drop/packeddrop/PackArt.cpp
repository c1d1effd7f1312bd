// The net around a pack of ore, in each size that it may have.
#include "content/drop/Outline.h"
#include <cmath>

namespace {
constexpr int PICTURE_SIZE = 56, NET_SIZES = 11;
constexpr double MIDDLE = PICTURE_SIZE / 2.0;
// Frame 0 has radius 7 and each further frame 2 more, up to 27 for frame 10, which still fits the
// half picture of 28. `PackedDrop::squeeze` picks frames by the same 7 and 2, so change both
// together.
double reach(double t) { return 7 + 2 * std::round(t * NET_SIZES); }

void net(Drawing& d, double t) {
    double wide = reach(t) + 0.5;
    d.fill([=](int x, int y) {
        double right = x + 0.5 - MIDDLE, down = y + 0.5 - MIDDLE, far = std::hypot(right, down) / wide;
        if (far > 1) return Pixel{};
        // Bends the cords, as if they lay over a ball.
        double bulge = 1 / std::sqrt(std::max(0.08, 1 - far * far * 0.8));
        // The remainder is the distance to the nearest multiple of 9, so cords lie 9 apart along
        // both diagonals. `bulge` grows towards the rim, which moves them closer together there.
        auto cord = [&](double across) { return std::abs(std::remainder(across * bulge, 9)) < 0.5; };
        bool isKnot = cord(right + down) && cord(right - down);
        return cord(right + down) || cord(right - down) ? pixel(ROPE, isKnot ? 6 : 4, isKnot ? 255 : 170)
                                                        : Pixel{};
    });
}

const Recipe RECIPE([](Album& album) {
    album.sheet("net", PICTURE_SIZE, PICTURE_SIZE).animation("default", NET_SIZES).draw(net);
    Sheet::Paint ball = [](Drawing& d, double t) {
        d.outlined = false;
        // A full ball stands in for the net, as an outline of the net itself would also run round
        // each mesh.
        d.ball({MIDDLE, MIDDLE, 0}, {reach(t) + 0.5, reach(t) + 0.5, 4}, {ROPE});
    };
    for (auto [name, colour] : {std::pair{"net_focus", TAKE_IT}, {"net_carried", TAKEN}})
        album.sheet(name, PICTURE_SIZE, PICTURE_SIZE)
            .animation("default", NET_SIZES)
            .draw([=](Drawing& d, double t) { outline(d, ball, t, colour); });
});
} // namespace
