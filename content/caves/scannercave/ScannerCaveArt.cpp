// An eye on a mast, between two stoves of iron.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <algorithm>
#include <cmath>

namespace {
void socket(Drawing& d) {
    hangingRock(d, 81, 7);
    rubble(d, 82, 6);
    d.slab({{34, 62}, {62, 62}, {66, 71}, {30, 71}}, 0, 1.5, {STEEL, -0.08, 0.3}, {0, -0.4, 1});
    for (double side : {-1.0, 1.0}) // pipes from the stoves to the mast
        for (int i = 0; i < 4; ++i)
            d.capsule({48 + side * (12 + i * 4), 64 + std::sin(i * 1.2), -1},
                      {48 + side * (16 + i * 4), 64 + std::sin(i * 1.2 + 1.2), -1}, 1.5, 1.5, {PIPE, 0, 0.4});
}
void stove(Drawing& d, double heat, double t) {
    d.ball({15, 10, 0}, {9, 7, 7}, {STEEL, -0.06, 0.4});
    d.slab({{6, 10}, {24, 10}, {25, 28}, {5, 28}}, 6, 1.5, {STEEL, -0.04, 0.3}, {0, 0, 1});
    d.capsule({22, 8, -1}, {24, 0, -1}, 1.8, 1.8, {PIPE, 0, 0.3});
    for (double x : {7.0, 23.0}) d.capsule({x, 28, 2}, {x, 31, 2}, 1.6, 1.2, {STEEL, -0.1});
    d.slab({{9, 14}, {21, 14}, {21, 24}, {9, 24}}, 8, 1, {RUBBER, -0.1}, {0, 0, 1});
    // A cold stove ends here, with its door dark.
    if (heat <= 0) return;
    for (int i = 0; i < 5; ++i) {
        // At heat 1 a flame is 3.6 to 6 pixels long, so it stays inside the door, whose top is at
        // y 14. The offset i * 2.2 keeps the five flames out of step.
        double lick = 3 + 3 * heat * (0.6 + 0.4 * std::sin(t * 6.283 + i * 2.2));
        d.capsule({10.5 + i * 2.3, 22.5, 12}, {10.5 + i * 2.3, 22.5 - lick, 12}, 1.3, 0.5,
                  {FIRE, 0.1 + 0.1 * heat, 0, true});
    }
}
// The eye stands folded, unfolds, and then looks about.
void scanner(Drawing& d, double up, double look, bool isAwake) {
    // Folded, the eye sits at y 44 and the upper mast is hidden in the lower one; at up = 1 it has
    // climbed to y 14.
    double top = 44 - 30 * up;
    d.capsule({20, 52, 0}, {20, 40, 0}, 3.2, 3, {STEEL, 0, 0.4});
    d.capsule({20, 44, 0}, {20, top + 6, 0}, 2, 1.7, {BRASS, 0.02, 0.5});
    for (double side : {-1.0, 1.0})
        d.capsule({20, 40, -1}, {20 + side * (3 + 8 * up), top + 12, -1}, 1, 0.7, {STEEL, 0, 0.4});
    d.ball({20, top, 3}, {9, 8.4, 8}, {STEEL, 0.04, 0.5});
    d.ball({20 + look * 3, top, 10}, {5.6, 5.6, 3}, {GLASS, isAwake ? 0.1 : -0.1, 1});
    // The pupil moves 4 pixels where the glass moves 3, so it nears the edge of the glass and the
    // eye seems to turn.
    d.ball({20 + look * 4, top, 13}, {2.6, 2.6, 2},
           {isAwake ? BEACON : RUBBER, isAwake ? 0.3 : 0.0, 0, isAwake});
    d.ring({20, top, 8}, {8.8, 8.2}, 0.9, {BRASS, 0.05, 0.4});
}

const Recipe RECIPE([](Album& album) {
    album.picture("socket", 96, 72, socket);
    album.sheet("stove", 30, 34)
        .animation("cold", 1)
        .draw([](Drawing& d, double) { stove(d, 0, 0); })
        .animation("burning", 8, 10)
        .draw([](Drawing& d, double t) { stove(d, 1, t); });
    // ScannerCave plays these three by name. In "rising" the mast is at full height from t = 0.8,
    // and the eye lights up only after 0.9. "awake" starts with a look of 0, straight ahead, so it
    // follows on without a jump.
    album.sheet("scanner", 40, 56)
        .animation("waiting", 1)
        .draw([](Drawing& d, double) { scanner(d, 0, 0, false); })
        .animation("rising", 16, 10, Once)
        .draw([](Drawing& d, double t) { scanner(d, std::min(1.0, t * 1.25), 0, t > 0.9); })
        .animation("awake", 16, 8)
        .draw([](Drawing& d, double t) { scanner(d, 1, std::sin(t * 6.283), true); });
});
} // namespace
