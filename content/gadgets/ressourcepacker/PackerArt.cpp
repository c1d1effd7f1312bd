// A ring that closes around the ore, and its small picture for the HUD, with a clasp for each charge.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int PICTURE_SIZE = 128;

void band(Drawing& d, double radius, double turn, int alpha) {
    d.fill([=](int x, int y) {
        double right = x + 0.5 - PICTURE_SIZE / 2.0, down = y + 0.5 - PICTURE_SIZE / 2.0,
               off = std::abs(std::hypot(right, down) - radius);
        if (off > 1.4) return Pixel{};
        // Cuts the circle into 24 stripes that alternate between cord and gap. atan2 gives -12 to
        // 12 here, and the 48 keeps the sum positive, as fmod would otherwise return negative
        // values and widen a stripe.
        bool isCord = std::fmod(std::atan2(down, right) / TURN * 24 + turn + 48, 2) < 1;
        return pixel(ROPE, off < 0.7 ? (isCord ? 7 : 5) : 3, alpha);
    });
}

const Recipe RECIPE([](Album& album) {
    auto& ring = album.sheet("ring", PICTURE_SIZE, PICTURE_SIZE);
    ring.animation("tighten", 24, 14, Once).draw([](Drawing& d, double t) { // 1.7 seconds
        // The radius shrinks from 60 to 16, slowly at first. The stripes end at a turn of 10,
        // where "clack" takes them up.
        band(d, 60 - 44 * std::pow(t, 1.6), t * 10, int(90 + 165 * t));
    });
    ring.animation("clack", 6, 18, Once).draw([](Drawing& d, double t) {
        // At t = 1 nothing is drawn, so the animation ends on an empty picture.
        if (t < 1) band(d, 14 + 12 * t, 10, int(255 * (1 - t)));
    });
    auto& charges = album.sheet("charges", 20, 20);
    for (int most = 2; most <= 5; ++most)
        charges.animation(std::to_string(most), most + 1).draw([most](Drawing& d, double t) {
            // Frame n shows n full clasps, from 0 to `most`, which is why there are most + 1
            // frames. The HUD picks the frame by the number of charges.
            int left = int(std::lround(t * (most + 1)));
            d.ring({10, 10, 0}, {6.5, 6.5}, 1.4, {ROPE, 0.04, 0.3});
            d.ball({10, 10, 0}, {3, 3, 2}, {IRON, 0.06, 0.6});
            for (int i = 0; i < most; ++i) {
                // Taking off a quarter turn puts the first clasp at the top; the others follow
                // clockwise, as y points down.
                double angle = (double(i) / most - 0.25) * TURN;
                bool isFull = i < left;
                d.ball({10 + std::cos(angle) * 6.8, 10 + std::sin(angle) * 6.8, 4}, {2.1, 2.1, 2},
                       {isFull ? LAMP : RUBBER, isFull ? 0.3 : 0, 0, isFull});
            }
        });
});
} // namespace
