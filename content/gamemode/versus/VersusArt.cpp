// The wreath for the winners.
#include "art/Album.h"
#include <cmath>

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("laurel", 40, 18, [](Drawing& d) {
        for (double side : {-1.0, 1.0}) {
            auto twig = [side](double angle) { // a twig, from the middle of the bottom upward
                return Vec3{19.5 + side * std::sin(angle) * 14.5, 14 - (1 - std::cos(angle)) * 5.5, -angle};
            };
            // Each leaf lies over the foot of the next one, so the wreath has no gaps.
            for (double angle = 0; angle < 2.5; angle += 0.37) {
                Vec3 foot = twig(angle), way = twig(angle + 0.1) - foot;
                Vec3 along = Vec3{way.x, way.y, 0}.unit(), outward{along.y * -side, along.x * side, 0};
                d.capsule(foot, foot + along * 4 + outward * 1.6, 1.7, 0.3, {BRASS, 0.1, 0.7});
            }
        }
    });
});
} // namespace
