// Pictures of supplements on the outside of a Kolv.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("bolt", 7, 7, [](Drawing& d) { d.ball({3.5, 3.5, 2}, {2, 2, 2}, {BRASS, -0.08, 0.6}); });
    album.picture("patch", 20, 15, [](Drawing& d) { // sewn on with wire
        d.slab({{3, 4}, {16, 2.6}, {17.4, 11}, {4, 12.4}}, 2, 1, {BONE, -0.04, 0.2}, {-0.1, -0.2, 1});
        // Six stitches: at each x, one crosses the patch's upper edge and one its lower edge. The
        // 0.6 between top and foot makes them slant.
        for (double x : {5.5, 10.0, 14.5})
            for (auto [top, foot] : {std::pair{1.6, 4.6}, {10.2, 13.2}})
                d.capsule({x, top, 5}, {x + 0.6, foot, 5}, 0.6, 0.6, {DANGER, 0.04});
    });
    album.picture("sandbags", 34, 20, [](Drawing& d) {
        // The middles of six sacks, from the bottom row up: three, two, one. Each upper sack sits
        // over the gap between two lower ones.
        for (auto [x, y] :
             {std::pair{8.0, 15.5}, {17.0, 15.8}, {26.0, 15.5}, {12.5, 10.4}, {21.5, 10.4}, {17.0, 5.6}}) {
            // The higher a sack, the greater its third coordinate: 3.9 in the bottom row, about
            // 5.9 at the top.
            d.ball({x, y, 4 + (15 - y) * 0.2}, {5.4, 3.1, 3}, {SAND, -0.06, 0.2});
            d.capsule({x + 4.6, y - 1.4, 8}, {x + 5.4, y - 2.2, 8}, 0.9, 0.6, {ROPE, 0});
        }
    });
    album.picture("heart", 17, 17, [](Drawing& d) { // a spare heart behind glass
        // The ring is wider than the dark disc within it, 6.4 against 5.8, so it frames the disc.
        d.ring({8.5, 8.5, 4}, {6.4, 6.4}, 1.4, {BRASS, 0.06, 0.6});
        d.ball({8.5, 8.5, 0}, {5.8, 5.8, 2}, {PIPE, -0.3});
        d.stamp(5, 6, DANGER, {"66.66..", "67666..", "66665..", ".655...", "..5...."});
    });
});
} // namespace
