// Bark that has grown through a whole tile, with finer roots that branch off.
#include "art/Album.h"

namespace {
// Draws a chain of capsules that thins by the same step at each point: 1.5 to 0.6 over four points
// gives 1.5, 1.2, 0.9 and 0.6. It needs at least two points, since their number less one is the
// divisor.
void branch(Drawing& d, std::initializer_list<Vec3> way, double from, double to) {
    const Vec3* last = way.begin();
    double step = (from - to) / double(way.size() - 1), thick = from;
    for (const Vec3* next = last + 1; next != way.end(); last = next++, thick -= step)
        d.capsule(*last, *next, thick, thick - step, {BARK, 0.08, 0.2});
}

const Recipe RECIPE([](Album& album) {
    album.picture("root", 24, 24, [](Drawing& d) {
        // The fine roots lie further back than the main root.
        branch(d, {{9, 11, 1}, {15, 7, 1}, {18, 3, 1}, {23, 1, 1}}, 1.5, 0.6);
        branch(d, {{13, 14, 1}, {10, 18, 1}, {11, 23, 1}}, 1.4, 0.6);
        branch(d, {{17, 15, 1}, {19, 20, 1}, {23, 22, 1}}, 1.3, 0.5);
        branch(d, {{6, 9, 1}, {4, 5, 1}, {5, 0, 1}}, 1.2, 0.5);
        branch(d, {{0, 8, 2}, {6, 9, 3}, {12, 14, 3}, {18, 14, 3}, {24, 11, 2}}, 2.4, 2);
    });
});
} // namespace
