// The probe's markers, in the colours of the ores, its station, a coil that runs up and down a pole, and its
// charges in the HUD.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int WIDTH = 44, HEIGHT = 32;
constexpr double TURN = 2 * std::numbers::pi;

// A marker: four corners that close in on a bright grain, and stay.
void marker(Drawing& d, Material material, double t) {
    // For t from 0 to 1 the corners move from 8 to 5 pixels away from the middle, and bright falls
    // from 0.32 to 0.18. The square root brings them in fast at first: at t = 0.25 they are at
    // 6.5, already halfway.
    double away = 8 - 3 * std::sqrt(t), bright = 0.32 - 0.14 * t;
    d.outlined = false;
    for (double x : {-1.0, 1.0})
        for (double y : {-1.0, 1.0}) {
            Vec3 corner{12 + x * away, 12 + y * away, 0};
            d.capsule(corner, corner - Vec3{x * 3, 0, 0}, 0.7, 0.7, {material, bright, 0, true});
            d.capsule(corner, corner - Vec3{0, y * 3, 0}, 0.7, 0.7, {material, bright, 0, true});
        }
    double size = 2 + 2.5 * (1 - t);
    d.ball({12, 12, 2}, {size, size, 1}, {material, bright + 0.06, 0, true});
}

void station(Drawing& d, double high, bool lit) {
    d.slab({{10, 28}, {34, 28}, {37, 32}, {7, 32}}, 4, 1, {BRASS, -0.04, 0.4}, {0, -0.3, 1});
    d.capsule({22, 4, 0}, {22, 29, 0}, 1.8, 1.8, {STEEL, 0, 0.6});
    d.ball({22, 4, 3}, {3.2, 3, 3}, {lit ? COBALT : RUBBER, lit ? 0.2 : 0.08, 0.6, lit});
    constexpr int PIECES = 44;
    // Sine for x and cosine for z wind the coil three times around the pole at x = 22, while it
    // runs 8 pixels down from high. coil(PIECES) has to work too, because the last piece ends
    // there.
    auto coil = [=](int i) {
        double share = double(i) / PIECES;
        return Vec3{22 + std::sin(share * TURN * 3) * 8, high + share * 8, std::cos(share * TURN * 3) * 6};
    };
    for (int i = 0; i < PIECES; ++i)
        d.capsule(coil(i), coil(i + 1), 1.2, 1.2, {BRASS, lit ? 0.14 : 0.02, 0.7});
}

const Recipe RECIPE([](Album& album) {
    auto& markers = album.sheet("marker", 24, 24);
    for (auto [name, material] :
         {std::pair{"iron", IRON}, {"water", WATER}, {"sand", SAND}, {"chamber", RELIC}})
        markers.animation(name, 8, 14, Once).draw([material](Drawing& d, double t) {
            marker(d, material, t);
        });
    // The coil rests at 18. "on" sways by 1 pixel around that height and is lit for half the time.
    // "charging" also starts at 18, goes up to 8 and comes back, so the coil does not jump when it
    // begins.
    album.sheet("station", WIDTH, HEIGHT)
        .animation("off", 1)
        .draw([](Drawing& d, double) { station(d, 18, false); })
        .animation("on", 8, 8)
        .draw([](Drawing& d, double t) { station(d, 18 + std::sin(t * TURN), t < 0.5); })
        .animation("charging", 8, 20) // up and down in 0.4 s
        .draw([](Drawing& d, double t) { station(d, 13 + 5 * std::cos(t * TURN), true); });
    album.picture("slot", 8, 7, [](Drawing& d) {
        d.fill([](int x, int y) { return std::hypot(x - 3.5, y - 3) < 3.6 ? pixel(PANEL, 3) : Pixel{}; });
    });
    // Has the slot's size and middle but ends at 3.1 instead of 3.6, so the slot's rim stays
    // visible around a charge drawn over it.
    album.picture("charge", 8, 7, [](Drawing& d) {
        d.fill([](int x, int y) {
            double far = std::hypot(x - 3.5, y - 3);
            return far < 1 ? pixel(COBALT, 7) : far > 1.8 && far < 3.1 ? pixel(COBALT, 5) : Pixel{};
        });
    });
});
} // namespace
