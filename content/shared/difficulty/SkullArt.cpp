// The skulls of the difficulty badge: a normal and an angry one.
#include "art/Album.h"

namespace {
// Draws a skull that is symmetrical about x = 7, the middle of its 14 pixels. The angry one also
// gets horns and slanted eyes.
void skull(Drawing& d, Material bone, bool angry) {
    d.ball({7, 6.4, 0}, {4.8, 4.2, 3.5}, {bone, 0.05, 0.3});
    d.slab({{4.6, 8.8}, {9.4, 8.8}, {8.8, 12.4}, {5.2, 12.4}}, 1.5, 0.8, {bone, 0});
    if (angry) // horns
        for (int side : {-1, 1}) {
            d.capsule({7 + side * 3.4, 4.2, 1}, {7 + side * 5.4, 3, 1}, 1.1, 0.9, {BONE, 0.1});
            // Starts where the first piece ends and with the same 0.9, so that the horn bends
            // without a step.
            d.capsule({7 + side * 5.4, 3, 1}, {7 + side * 5.6, 1.2, 1}, 0.9, 0.4, {BONE, 0.2});
        }
    if (angry) {
        d.stamp(4, 6, bone, {"0..", "000"});
        d.stamp(7, 6, bone, {"..0", "000"});
    } else
        for (int x : {4, 8}) d.stamp(x, 6, bone, {"00", "00"});
    d.stamp(6, 8, bone, {"00"});
    for (int x : {5, 7, 9}) d.dot(x, 11, bone, 1);
}

const Recipe RECIPE([](Album& album) {
    // `DifficultyBadge` builds these names from a number, so the endings 1 for normal and 2 for
    // red must stay.
    album.picture("skull_difficulties_1", 14, 14, [](Drawing& d) { skull(d, BONE, false); });
    album.picture("skull_difficulties_2", 14, 14, [](Drawing& d) { skull(d, DANGER, true); });
});
} // namespace
