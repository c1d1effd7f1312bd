// Icons of the rocket launcher and of its upgrades.
#include "content/icons/Icons.h"
#include <string>

namespace {
// Draws one rocket from its tip downwards and repeats it in different numbers and sizes for the
// launcher and its upgrades. Positions in a rocket are multiples of size, but depths are not
// scaled, so fins, body and nose keep their order from back to front at any size.
void rocket(Drawing& d, Vec3 tip, double size) {
    auto at = [&](double x, double y, double z) { return tip + Vec3{x * size, y * size, z}; };
    for (double side : {-1.0, 1.0})
        d.slab({at(0, 3, 0), at(side * 1.5, 4.6, 0), at(0, 4.4, 0)}, 0, 0.5, {BRASS, 0.02, 0.4});
    d.capsule(at(0, 1.5, 3), at(0, 3.8, 3), size * 0.8, size * 0.8, {STEEL, 0.1, 0.6});
    // The nose widens to 0.85 of size where it meets the body, slightly more than the body's 0.8,
    // and so covers the joint.
    d.capsule(at(0, 0.3, 5), at(0, 1.5, 5), size * 0.25, size * 0.85, {DANGER, 0.08, 0.6});
}

const Recipe RECIPE([](Album& album) {
    for (auto name : {"missile", "rocketlauncher"}) // for the gadget, and for its hits in the statistics
        icon(album, name, ROOT, [](Drawing& d) {
            for (double x : {8.0, 28.0}) rocket(d, {x, 10, 0}, 3.6);
            rocket(d, {18, 4, 6}, 4.6);
            d.slab({{2, 26}, {34, 26}, {31, 34}, {5, 34}}, 14, 1.5, {PLATE, 0, 0.5});
        });
    steps(album, "missilerack", 3, [](Drawing& d, int step) {
        // Keeps the row centred on x 11 with 5 between tips: 8.5 and 13.5 for step 1.
        for (int i = 0; i <= step; ++i) rocket(d, {11 + (i - step / 2.0) * 5, 3, 0}, 2.6);
    });
    steps(album, "missilesize", 2, [](Drawing& d, int step) { rocket(d, {11, 2, 0}, 2.6 + step * 0.5); });
    icon(album, "missilerecharge", SMALL + 1, [](Drawing& d) {
        rocket(d, {8, 3, 0}, 3.6);
        arrow(d, {18, 5, 6}, {0, -0.9, 0}, LAMP), arrow(d, {18, 12, 6}, {0, -0.9, 0}, LAMP);
    });
});
} // namespace
