// The spout of the stacking game, from which lumps fall.
#include "art/Album.h"

static const Recipe RECIPE([](Album& album) {
    album.picture("spout", 30, 26, [](Drawing& d) {
        d.capsule({15, -3, 0}, {15, 12, 0}, 7.5, 7.5, {PIPE, 0, 0.5});
        for (double y : {4.0, 15.0}) d.capsule({6, y, 8}, {24, y, 8}, 1.6, 1.6, {BRASS, 0.05, 0.5});
        d.slab({{5, 16}, {25, 16}, {28, 24}, {2, 24}}, 6, 1.5, {STEEL, 0, 0.4}, {0, 0.2, 1});
        d.ball({15, 24, 10}, {9, 1.6, 1}, {RUBBER, -0.2});
    });
});
