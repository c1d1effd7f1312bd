// A brass cage with a pale grub in it, and the nursery that it comes from.
#include "content/drop/Outline.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int PICTURE_SIZE = 28;
constexpr double TURN = 2 * std::numbers::pi;

// The defaults describe the cage as it hangs still, so each animation names only the fields in
// which it differs.
struct Pose {
    double out = 0; // how far the grub leans out of the top, in pixels
    double bob = 0, lean = 0;
    double claws = 0;   // 0 folded, 1 dug into the rock below
    double squeeze = 0; // how much the cage is squeezed while a lump passes
    double left = 1;    // size: 1 is whole, 0 has vanished
    bool smells = false;
};

void grub(Drawing& d, Vec3 foot, double high, double lean, bool smells) {
    // A grub 7 pixels high gets int(7 / 2.2) = 3, so four balls from 0 to 3. The minimum of 2
    // keeps the division by `rings` valid for a very short grub.
    int rings = std::max(2, int(high / 2.2));
    for (int ring = 0; ring <= rings; ++ring) {
        double share = double(ring) / rings;
        // The share is squared so that the foot stays in place and the bend grows towards the
        // head.
        Vec3 at{foot.x + lean * share * share * 3, foot.y - high * share, foot.z};
        double thick = ring == rings ? 2.6 : 2.9 - 0.3 * (ring % 2);
        d.ball(at, {thick, thick * 0.9, 2}, {BONE, ring % 2 ? 0.04 : 0.16, 0.5});
        if (ring != rings) continue;
        for (double side : {-1.0, 1.0}) d.dot(int(at.x + side * 1.2 + lean * 0.6), int(at.y - 0.6), EARTH, 0);
        if (smells) d.dot(int(at.x + lean * 2), int(at.y + 0.8), DANGER, 5);
    }
}

void cage(Drawing& d, const Pose& pose) {
    // The squeeze adds to the width what it takes from the height, so the cage bulges as it
    // flattens.
    double x = 14, y = 14 + pose.bob, wide = (5.6 + pose.squeeze) * pose.left,
           high = (6 - pose.squeeze) * pose.left;
    if (pose.left < 0.15) return;
    for (double side : {-1.0, 0.0, 1.0}) {
        // Folded claws reach 2 pixels down and spread by 2.6. Dug in, they hang straight and reach
        // 7: from the cage's bottom at 20 to 27, just inside the picture of 28.
        double reach = 2 + 5 * pose.claws;
        d.capsule({x + side * wide * 0.6, y + high, 1},
                  {x + side * (wide * 0.6 + 2.6 * (1 - pose.claws)), y + high + reach, 1}, 1.2, 0.7,
                  {STEEL, 0.04, 0.5});
    }
    // At rest the head lies at 17.6 - 7 = 10.6, below the top bar at 8. With `out` at 7 it rises
    // to 3.6, well above the bar.
    grub(d, {x, y + high * 0.6, 2}, (7 + pose.out) * pose.left, pose.lean, pose.smells);
    for (double side : {-1.0, -0.35, 0.35, 1.0})
        d.capsule({x + side * wide * 0.8, y - high, 7 - std::abs(side) * 3},
                  {x + side * wide, y + high * 0.8, 7 - std::abs(side) * 3}, 0.8, 0.8, {BRASS, 0.1, 0.6});
    for (double end : {-1.0, 0.8})
        d.capsule({x - wide, y + high * end, 8}, {x + wide, y + high * end, 8}, 1.2, 1.2, {BRASS, 0.02, 0.6});
}

// The nursery. `way` is how far the arm has lowered the new cage, 0 to 1.
void nursery(Drawing& d, bool ready, double t, double way = 1) {
    d.slab({{5, 28}, {39, 28}, {42, 32}, {2, 32}}, 4, 1, {BRASS, -0.04, 0.4}, {0, -0.3, 1});
    d.ball({22, 27, 0}, {17, 4, 4}, {EARTH, 0.04, 0.1});
    for (double side : {-1.0, 1.0})
        d.capsule({22 + side * 18, 6, 0}, {22 + side * 18, 29, 0}, 1.5, 1.5, {STEEL, 0, 0.5});
    d.capsule({4, 5, 3}, {40, 5, 3}, 1.8, 1.8, {BRASS, 0.04, 0.5});
    // The arm swings idly while a cage is in the making, sinks by up to 4 pixels while it lowers
    // one and is back at the top once the cage stands.
    double low = !ready ? 1.2 * std::sin(t * TURN) : way < 1 ? 4 * way : 0;
    d.capsule({22, 6, 1}, {22, 10 + low, 1}, 1.1, 1.1, {STEEL, 0.1, 0.6});
    d.ball({22, 9 + low, 4}, {3, 2.2, 2}, {ready ? LAMP : RUBBER, ready ? 0.2 : 0.06, 0.4, ready});
    if (!ready) return;
    // The cage sinks from 5 at `way` 0 to 19 at `way` 1, the middle of the bobbing that follows.
    double y = 19 + (way < 1 ? 14 * (way - 1) : 0.6 * std::sin(t * TURN));
    d.top = 6; // the cage appears from behind the beam
    grub(d, {22, y + 4, 4}, 8, 0, false);
    for (double side : {-1.0, -0.35, 0.35, 1.0})
        d.capsule({22 + side * 4.6, y - 6, 9}, {22 + side * 5.6, y + 5, 9}, 0.8, 0.8, {BRASS, 0.1, 0.6});
    for (double end : {-6.0, 5.0})
        d.capsule({17, y + end, 10}, {27, y + end, 10}, 1.2, 1.2, {BRASS, 0.02, 0.6});
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("extractor", PICTURE_SIZE, PICTURE_SIZE);
    auto add = [&](const char* name, int count, double fps, Play play, std::function<Pose(double)> pose) {
        sheet.animation(name, count, fps, play).draw([pose](Drawing& d, double t) { cage(d, pose(t)); });
    };
    auto wave = [](double t) { return std::sin(t * TURN); };
    add("floating", 10, 8, Once, [=](double t) { return Pose{.bob = wave(t)}; });
    add("come_out", 8, 12, Once, [](double t) { return Pose{.out = 7 * t}; });
    // Starts and ends at 7, where come_out ends and hide begins, so the three join without a jump.
    add("idle", 12, 8, Once, [=](double t) { return Pose{.out = 7 + 0.6 * wave(t * 2), .lean = wave(t)}; });
    add("hide", 6, 16, Once, [](double t) { return Pose{.out = 7 * (1 - t)}; });
    add("going_to_iron", 8, 14, Loop, [=](double t) {
        return Pose{.out = 6 + wave(t), .bob = 0.5 * wave(t), .lean = 0.6 * wave(t * 2), .smells = true};
    });
    add("attach1", 6, 12, Loop,
        [=](double t) { return Pose{.out = 3, .claws = 0.3 + 0.2 * wave(t), .smells = true}; });
    add("attach2", 6, 12, Once, [](double t) { return Pose{.out = 3 * (1 - t), .claws = 0.4 + 0.6 * t}; });
    // Half a sine wave: the grub and the squeeze start at 0, peak in the middle and return to 0.
    add("extract", 8, 12, Once, [](double t) {
        return Pose{.out = 5 * std::sin(t * TURN / 2), .claws = 1, .squeeze = 2 * std::sin(t * TURN / 2)};
    });
    add("extract_idle", 10, 8, Loop,
        [=](double t) { return Pose{.out = 1 + wave(t), .claws = 1, .squeeze = 0.4 * wave(t)}; });
    add("vanish", 10, 12, Once, [](double t) { return Pose{.claws = 1 - t, .left = 1 - t}; });

    Sheet::Paint hanging = [](Drawing& d, double) { cage(d, {}); };
    auto& lines = album.sheet("outline", PICTURE_SIZE, PICTURE_SIZE);
    lines.animation("focus", 1).draw([=](Drawing& d, double t) { outline(d, hanging, t, TAKE_IT); });
    lines.animation("carried", 1).draw([=](Drawing& d, double t) { outline(d, hanging, t, TAKEN); });

    auto& station = album.sheet("station", 44, 32);
    station.animation("ready", 8, 6).draw([](Drawing& d, double t) { nursery(d, true, t); });
    // The time is passed as `way`, and the bobbing time stays 0, so that the last position meets
    // the start of "ready".
    station.animation("made", 8, 14, Once).draw([](Drawing& d, double t) { nursery(d, true, 0, t); });
    station.animation("working", 10, 8).draw([](Drawing& d, double t) { nursery(d, false, t); });
    album.sheet("station_worm", 12, 14).animation("coming_out", 8, 8, Once).draw([](Drawing& d, double t) {
        // The foot at 14 lies below this limit, so the worm seems to rise out of the ground while
        // it grows from 2 to 9 pixels.
        d.bottom = 13;
        grub(d, {6, 14, 2}, 2 + 7 * t, 0.6 * t, false);
    });
});
} // namespace
