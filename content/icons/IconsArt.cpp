// Icons of resources, small enough to stand in a line of text, and one that replaces missing icons.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"

namespace {
// Registers three resource icons of 12 by 12 pixels and a larger question mark as placeholder,
// each built from a few slabs, balls or stamped pixels.
const Recipe RECIPE([](Album& album) {
    album.picture("icon_iron", 12, 12, [](Drawing& d) {
        d.slab({{2, 6}, {5, 1.6}, {9, 2.6}, {10.6, 7}, {7, 10.4}, {3, 9.6}}, 2, 2.4, {IRON, 0.08, 0.7},
               {-0.3, -0.4, 1});
        // This brighter facet shares two corners with the lump below it, so both outlines must be
        // changed together.
        d.slab({{5, 1.6}, {9, 2.6}, {6.4, 5.6}}, 3, 0.6, {IRON, 0.2});
    });
    album.picture("icon_water", 12, 12, [](Drawing& d) {
        d.slab({{6, 0.8}, {9.6, 4.4}, {8, 10.8}, {4, 10.8}, {2.4, 4.4}}, 2, 1.8, {WATER, 0.05, 0.7},
               {-0.3, -0.2, 1});
        d.slab({{6, 0.8}, {6.4, 10}, {4, 10.4}, {2.6, 4.4}}, 3, 0.4, {WATER, 0.34});
    });
    album.picture("icon_sand", 12, 12, [](Drawing& d) {
        d.ball({4, 8, 0}, {2.9, 2.4, 2}, {SAND, 0, 0.3});
        d.ball({8.2, 8.2, 1}, {2.7, 2.2, 2}, {SAND, 0.02, 0.3});
        d.ball({6.2, 4.8, 2}, {3.1, 2.6, 2}, {SAND, 0.1, 0.4});
    });
    album.picture("placeholder_icon", 16, 16, [](Drawing& d) {
        d.slab({{2, 2}, {14, 2}, {14, 14}, {2, 14}}, 0, 2, {PANEL, 0.1});
        // The stamp fills columns 6 to 9 and rows 4 to 10; its blank row parts the hook from the
        // dot.
        d.stamp(6, 4, TEXT, {".66.", "6..6", "...6", "..6.", "..6.", "....", "..6."});
    });
});
} // namespace
