// A miner's lantern on its hook.
#include "art/Album.h"

static const Recipe RECIPE([](Album& album) {
    album.picture("lantern", 14, 20, [](Drawing& d) {
        d.ring({7, 4, 0}, {2.6, 3}, 0.7, {STEEL, 0.1, 0.3}, 3.14, 6.28);
        d.slab({{3, 6}, {11, 6}, {10, 8.5}, {4, 8.5}}, 4, 1, {BRASS, 0.1, 0.4}, {-0.2, -0.4, 1});
        d.ball({7, 12, 1}, {3.2, 4, 3}, {LAMP, 0.12, 0, true});
        // The bars stand 3.2 to the left and right of x = 7, just the ball's half width, so they
        // run along its edges. Change both together.
        for (double x : {3.8, 10.2}) d.capsule({x, 8, 5}, {x, 16, 5}, 0.6, 0.6, {BRASS, 0.05, 0.4});
        d.slab({{3, 15.5}, {11, 15.5}, {11.5, 18}, {2.5, 18}}, 5, 1, {BRASS, 0.1, 0.4}, {-0.2, -0.4, 1});
    });
});
