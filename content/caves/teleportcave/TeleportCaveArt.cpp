// A face in the wall with a single eye.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <algorithm>
#include <cmath>

namespace {
void face(Drawing& d) {
    hangingRock(d, 121, 6);
    rubble(d, 122, 6);
    d.ball({36, 34, -4}, {28, 25, 8}, {ROCK, 0.06, 0.2});
    d.ball({36, 34, 4}, {19, 13, 1}, {ROCK, -0.25});
    for (double side : {-1.0, 1.0})
        d.capsule({36 + side * 6, 17, 6}, {36 + side * 22, 21, 6}, 2.4, 1.4, {ROCK, 0.16, 0.2});
    for (int i = 0; i < 7; ++i)
        d.capsule({24 + i * 4.0, 53, 5}, {24 + i * 4.0, 56, 5}, 1.4, 1, {BONE, -0.05});
}
void eye(Drawing& d, double t, double lid) {
    // The gaze swings 5 pixels to each side when the eye is open, and only 2 with the lid at 0.6.
    double look = std::sin(t * 6.283) * 5 * (1 - lid);
    if (lid < 0.95) {
        // The lids are no shapes: they narrow the rows that may be drawn. An open eye gets y 2 to
        // 26, a lid of 0.6 leaves 9.2 to 18.8.
        d.top = 14 - 12 * (1 - lid), d.bottom = 14 + 12 * (1 - lid);
        d.ball({20, 14, 0}, {16, 11, 8}, {BONE, 0.1, 0.6});
        d.ball({20 + look, 14, 9}, {6.4, 7, 3}, {PORTAL, 0.08, 0.5});
        d.ball({20 + look, 14, 13}, {2.4, 4.6, 1}, {RUBBER, -0.2});
        d.top = 0, d.bottom = 1e9;
    } else
        d.ball({20, 14, 0}, {16, 10.5, 5}, {ROCK, 0.06, 0.2});
    if (lid >= 0.95) d.capsule({5, 15, 8}, {35, 15, 8}, 0.7, 0.7, {ROCK, -0.3});
}

const Recipe RECIPE([](Album& album) {
    album.picture("face", 72, 72, face);
    // The last tenth of "default" is a blink with the lid at 0.6. In "taken" t itself is the lid,
    // so the eye shuts as the animation runs, looking straight ahead.
    album.sheet("eye", 40, 28)
        .animation("default", 16, 7)
        .draw([](Drawing& d, double t) { eye(d, t, t > 0.9 ? 0.6 : 0); })
        .animation("taken", 7, 12, Once)
        .draw([](Drawing& d, double t) { eye(d, 0, t); });
});
} // namespace
