// Small animals in dull, earthy colours, so that players don't take them for ore or monsters.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

void eyes(Drawing& d, double t) {
    d.outlined = false;
    // The eyes close twice in a loop: for a short blink before the middle, and for the last tenth.
    bool shut = t > 0.9 || (t > 0.42 && t < 0.48);
    for (int x : {1, 5}) {
        d.dot(x, 1, LAMP, shut ? 2 : 7);
        // The glow lies above each eye and on its outer side, at columns 0 and 6, which are the
        // edges of the sheet.
        if (!shut) d.dot(x, 0, pixel(LAMP, 5, 150)), d.dot(x == 1 ? 0 : 6, 1, pixel(LAMP, 5, 150));
    }
}

void roach(Drawing& d, double t) {
    // Changes at each quarter of the loop: t = 0.25 gives 1, and t = 0.5 gives 0 again.
    int step = int(t * 4) % 2;
    d.stamp(1, 1, BARK, {"4675", "3564"});
    d.dot(5, 1 + step, BARK, 5);
    // The two rows of legs swap columns: in step 0 the upper legs are at 1 and 3 and the lower
    // ones at 2 and 4, in step 1 the other way round.
    for (int x = 1 + step; x < 5; x += 2) d.dot(x, 0, BARK, 3), d.dot(x + 1 - 2 * step, 3, BARK, 3);
}

// A rat that looks to the right. `up` says how much of it is visible, from 0 to 1.
void rat(Drawing& d, double t, bool runs, double up) {
    // Legs move only in a run and breath only at rest. With t = 0 and no run both are 0, which
    // keeps the rat still while it appears or disappears.
    int leg = runs ? int(t * 4) % 2 : 0, breath = !runs && t > 0.5;
    d.stamp(2, 1 + breath, SMOKE, {"  222", " 23333", "1333332"});
    d.stamp(8, 2, SMOKE, {"33", "3432"});
    d.dot(8, 1, SMOKE, 4), d.dot(10, 3, LAMP, 6), d.dot(11, 3 + (breath ? 1 : 0), MUSHROOM, 5);
    d.dot(1, 3, MUSHROOM, 3), d.dot(0, runs && leg ? 2 : 4, MUSHROOM, 3);
    for (int x : {3, 8}) d.dot(x + leg, 5, SMOKE, 1), d.dot(x + 1 - leg, 5, SMOKE, 2);
    // Hides rows from the top and columns from the left. At up = 0.5 these are the first three of
    // each; at 0 all seven rows are hidden.
    if (up < 1)
        d.fill([&](int x, int y) {
            return y < int((1 - up) * 7) || x < int((1 - up) * 6) ? Pixel{0, 0, 1} : Pixel{};
        });
}

// A worm that comes out of the rock on the left. `out` says how far, from 0 to 1.
void worm(Drawing& d, double t, double out) {
    // At full length the body fills columns 0 to 9 and the tip takes column 10, the last of the
    // sheet. Below a reach of 1 nothing is drawn.
    double reach = out * 10;
    for (int x = 0; x < int(reach); ++x) {
        double share = x / 10.0;
        // The swing grows with the distance from the rock, so the worm's root stays in row 2. One
        // full turn per loop joins the end to the start.
        int y = int(2.5 + std::sin(t * TURN - share * 2.5) * share * 1.6);
        int tone = x % 3 == 2 ? 3 : 5;
        d.dot(x, y, MUSHROOM, tone), d.dot(x, y + 1, MUSHROOM, tone - 2);
        if (x + 1 >= int(reach)) d.dot(x + 1, y, MUSHROOM, 6);
    }
}

// A mushroom with legs. Its cap sinks onto the ground when it hides.
void shroomer(Drawing& d, double t, double up, int way, bool shines) {
    // Rows count downwards, so the cap's line rises from 9 when hidden to 4.5 when upright.
    // Walking bounces twice per loop; the sway at rest is scaled by `up`, so a hidden mushroom
    // keeps still.
    double cap = 9 - up * 4.5, bob = way ? std::abs(std::sin(t * TURN)) * 0.8 : up * 0.4 * std::sin(t * TURN);
    if (up > 0.3) {
        int step = way ? int(t * 4) % 2 : 0;
        for (int leg : {4, 7}) d.dot(leg + (leg == 4 ? step : -step), 13, BONE, 3), d.dot(leg, 12, BONE, 4);
        d.capsule({6, cap + 3, 0}, {6, 11, 0}, 1.8, 2.2, {BONE, -0.05});
        for (int eye : {5, 7}) d.dot(eye + way, int(cap + 4 - bob), BONE, 0);
    } else
        d.capsule({6, 11, 0}, {6, 12.4, 0}, 1.7, 1.9, {BONE, -0.1});
    // Ends the ball just below its middle, which leaves a dome. The limit is lifted afterwards, so
    // that it doesn't affect later shapes.
    d.bottom = cap + 3 - bob;
    d.ball({6, cap + 2.4 - bob, 2}, {5.4, 4.6, 4}, {LEAF, 0.02});
    d.bottom = 1e9;
    d.dot(4, int(cap - bob), LEAF, shines ? 7 : 6), d.dot(8, int(cap + 1 - bob), LEAF, shines ? 7 : 5);
}

const Recipe RECIPE([](Album& album) {
    album.sheet("eyes", 7, 3).animation("idle", 24, 8).draw(eyes);

    auto& bug = album.sheet("roach", 6, 4);
    bug.animation("crawl", 4, 10).draw(roach);
    bug.animation("eat", 4, 3).draw(roach);

    auto& nose = album.sheet("rat", 12, 7);
    nose.animation("idle", 4, 3).draw([](Drawing& d, double t) { rat(d, t, false, 1); });
    nose.animation("crawl", 4, 12).draw([](Drawing& d, double t) { rat(d, t, true, 1); });
    // Here t drives how much is visible instead of the motion, and "disappear" runs the same way
    // backwards.
    nose.animation("appear", 5, 10, Once).draw([](Drawing& d, double t) { rat(d, 0, false, t); });
    nose.animation("disappear", 5, 12, Once).draw([](Drawing& d, double t) { rat(d, 0, false, 1 - t); });

    auto& ringed = album.sheet("worm", 11, 6);
    ringed.animation("idle", 8, 6).draw([](Drawing& d, double t) { worm(d, t, 1); });
    ringed.animation("appear", 6, 8, Once).draw([](Drawing& d, double t) { worm(d, t * 0.3, t); });
    ringed.animation("disappear", 5, 16, Once).draw([](Drawing& d, double t) { worm(d, 0, 1 - t); });

    auto& man = album.sheet("shroomer", 12, 14);
    man.animation("idle", 6, 5).draw([](Drawing& d, double t) { shroomer(d, t, 1, 0, false); });
    man.animation("grow", 6, 10, Once).draw([](Drawing& d, double t) { shroomer(d, 0, t, 0, false); });
    man.animation("shrink", 5, 16, Once).draw([](Drawing& d, double t) { shroomer(d, 0, 1 - t, 0, false); });
    man.animation("disappear", 5, 12, Once).draw([](Drawing& d, double t) {
        shroomer(d, 0, 1 - t, 0, false);
    });
    man.animation("hidden", 1, 2).draw([](Drawing& d, double) { shroomer(d, 0, 0, 0, false); });
    // The hidden pose, with only the two spots on the cap brighter after t = 0.4.
    man.animation("twinkle", 4, 5).draw([](Drawing& d, double t) { shroomer(d, 0, 0, 0, t > 0.4); });
    man.animation("walk_left", 6, 10).draw([](Drawing& d, double t) { shroomer(d, t, 1, -1, false); });
    man.animation("walk_right", 6, 10).draw([](Drawing& d, double t) { shroomer(d, t, 1, 1, false); });
});
} // namespace
