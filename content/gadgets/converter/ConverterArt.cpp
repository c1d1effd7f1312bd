// A brass drum on two trestles. Its round window shows the ore that tumbles inside. Its lid opens when the
// drum stops.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int WIDTH = 44, HEIGHT = 32;
constexpr double TURN = 2 * std::numbers::pi, MIDDLE = WIDTH / 2.0, AXLE_Y = 15;

// The default values give the picture at rest, so a caller names only what differs from it.
struct Pose {
    double turned = 0; // as a share of a full turn
    bool works = false;
    double open = 0; // how far the lid is open, 0 to 1
    bool isReady = false;
};

// Parts are drawn from the trestles forwards: drum, rivets, window, ore, the ring around the
// window, then lid and signal lamp. The ore exists only while `works` is set.
void converter(Drawing& d, Pose pose) {
    d.slab({{4, 29}, {40, 29}, {42, 32}, {2, 32}}, 6, 1, {BRASS, -0.06, 0.4}, {0, -0.3, 1});
    for (double side : {-1.0, 1.0}) {
        double x = MIDDLE + side * 16;
        d.capsule({x, AXLE_Y, 0}, {x + side * 2, 29, 0}, 1.4, 1.6, {STEEL, -0.04, 0.5});
        d.ball({x, AXLE_Y, 2}, {2.4, 2.4, 2}, {STEEL, 0.06, 0.6});
    }
    d.capsule({MIDDLE - 7, AXLE_Y, 0}, {MIDDLE + 7, AXLE_Y, 0}, 11, 11, {BRASS, -0.02, 0.5});
    // Rivets run over the drum while it turns.
    for (int rivet = 0; rivet < 6; ++rivet) {
        double angle = (pose.turned + rivet / 6.0) * TURN;
        // Hides rivets at the back and at the very edge. With `turned` at 0, rivets 0, 1 and 5
        // stand at 0, 60 and 300 degrees and show; the other three have a cosine below 0.1.
        if (std::cos(angle) < 0.1) continue;
        for (double side : {-1.0, 1.0})
            d.ball({MIDDLE + side * 13, AXLE_Y + std::sin(angle) * 8.5, 12}, {0.9, 0.9, 0.9},
                   {BRASS, 0.25, 0.6});
    }
    d.ball({MIDDLE, AXLE_Y, 11}, {7.4, 7.4, 1.4}, {RUBBER, pose.works || pose.isReady ? 0.05 : -0.1, 0.2});
    for (int piece = 0; pose.works && piece < 5; ++piece) {
        double angle = (pose.turned + piece / 5.0) * TURN, far = piece % 2 ? 4.4 : 2.6;
        Material ore = piece % 3 == 0 ? WATER : piece % 3 == 1 ? IRON : SAND;
        d.ball({MIDDLE + std::cos(angle) * far, AXLE_Y + std::sin(angle) * far, 14}, {1.7, 1.5, 1},
               {ore, 0.15, 0.4});
    }
    d.ring({MIDDLE, AXLE_Y, 14}, {7.6, 7.6, 1}, 1.1, {STEEL, 0.1, 0.7});
    // The lid on top, on its hinge.
    double angle = pose.open * 1.9;
    Vec3 hinge{MIDDLE - 5, 3.6, 8};
    // Closed, the lid reaches 10 to the right of the hinge. Fully open, at 1.9 radians, it ends
    // about 3.2 to the left and 2.8 higher.
    d.capsule(hinge, hinge + Vec3{std::cos(angle) * 10, -std::sin(angle) * 10 * 0.3, 0}, 1.3, 1.3,
              {BRASS, 0.1, 0.6});
    d.ball({MIDDLE + 16, 27, 8}, {1.7, 1.7, 1},
           {pose.isReady ? LEAF
            : pose.works ? LAMP
                         : RUBBER,
            pose.isReady || pose.works ? 0.25 : 0, 0, pose.isReady || pose.works});
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("converter", WIDTH, HEIGHT);
    sheet.animation("idle", 1).draw([](Drawing& d, double) { converter(d, {}); });
    sheet.animation("active", 12, 12).draw([](Drawing& d, double t) {
        converter(d, {.turned = t, .works = true});
    });
    sheet.animation("release", 8, 10, Once).draw([](Drawing& d, double t) {
        // The turn slows to a halt: `turned` goes from 0.5 through 0.875 at half time to 1. That
        // looks the same as 0, where "ready" stands, so the drum doesn't jump between the two.
        converter(d, {.turned = 1 - (1 - t) * (1 - t) * 0.5, .works = t < 0.7, .open = t});
    });
    sheet.animation("ready", 1).draw([](Drawing& d, double) { converter(d, {.open = 1, .isReady = true}); });
    album.picture("arrow", 9, 9, [](Drawing& d) {
        for (int x = 0; x < 8; ++x) d.dot(x, 4, BONE, 6);
        // Steps back from the tip at (7, 4): the last pair lies at (4, 1) and (4, 7).
        for (int i = 1; i < 4; ++i) d.dot(7 - i, 4 - i, BONE, 6), d.dot(7 - i, 4 + i, BONE, 6);
    });
});
} // namespace
