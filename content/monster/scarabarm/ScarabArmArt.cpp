// A claw, painted as flying 72 degrees down to the right; the game rotates it from there. On the ground it
// swells and splits.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double MIDDLE = 26, FLIGHT_RADIANS = 0.2 * TURN;

// The claw with its pincers in front. `side`: 1 for the scarab's right claw; -1 for the left one, its mirror
// image.
void claw(Drawing& d, double side, double snap, double turn, double swell = 0, double size = 1) {
    double c = std::cos(turn), s = std::sin(turn);
    auto at = [&](double along, double aside, double z) {
        along *= size, aside *= size * side;
        return Vec3{MIDDLE + along * c - aside * s, MIDDLE + along * s + aside * c, z};
    };
    d.capsule(at(-16, -5, 0), at(-6, 1, 2), 3 * size, 4.2 * size, {HIDE, 0, 0.2});
    d.ball(at(-17, -5.5, 1), {2.8 * size, 2.6 * size, 2}, {SLIME, 0.2, 0.5});
    d.ball(at(-2, 1, 4), {(8 + swell * 5) * size, (6.4 + swell * 6) * size, 6}, {SHELL, 0.08, 0.4}, turn);
    if (swell > 0.2)
        d.ball(at(-2, 1, 12), {swell * 6 * size, swell * 5 * size, 1}, {SLIME, 0.1 + swell * 0.2, 0, true});
    d.capsule(at(3, 3 + snap, 6), at(17, 5 + snap * 3, 6), 4 * size, 0.8, {SHELL, 0.16, 0.4});
    d.capsule(at(3, -2 - snap, 5), at(15, -2 - snap * 2, 5), 2.8 * size, 0.7, {BONE, 0.05, 0.4});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("scarabarm", 52, 52);
    for (bool right : {false, true})
        sheet.animation(right ? "right" : "left", 6, 12).draw([right](Drawing& d, double t) {
            claw(d, right ? 1 : -1, std::abs(std::sin(t * TURN / 2)) * 1.6, FLIGHT_RADIANS);
        });
    // The claw bursts in frame 13, and its husk falls to both sides.
    sheet.animation("grow", 22, 12, Once).draw([](Drawing& d, double t) {
        double frame = t * 21, swell = std::min(1.0, frame / 12);
        if (frame < 12.5)
            return claw(d, 1, std::abs(std::sin(frame * 1.4)) * 2,
                        FLIGHT_RADIANS + 0.2 + std::sin(frame * 2.2) * 0.12 * swell, swell);
        double out = (frame - 13) / 8;
        if (out >= 1) return;
        for (int piece = 0; piece < 12; ++piece) {
            double side = piece % 2 ? 1 : -1, angle = piece * 0.26 - 0.2;
            double far = 6 + out * (16 + piece), size = 1 - out;
            d.ball({MIDDLE + side * std::cos(angle) * far,
                    MIDDLE + 8 - std::sin(angle) * far + out * out * 20, 5},
                   {5 * size, 3 * size, 2}, {piece % 3 ? SHELL : SLIME, 0.12, 0.4}, angle * side + out * 4);
        }
    });
    sheet.animation("die", 9, 13, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        claw(d, 1, 3 * t, FLIGHT_RADIANS + t * 5, 0, 1 - t * 0.7);
        for (int drop = 0; drop < 6; ++drop)
            d.ball(
                {MIDDLE + std::cos(drop * TURN / 6) * t * 22, MIDDLE + std::sin(drop * TURN / 6) * t * 22, 9},
                {2.4 * (1 - t), 2.4 * (1 - t), 1}, {SLIME, 0.2, 0.4});
    });
});
} // namespace
