// What the winners wear.
#include "art/Album.h"
#include <cmath>

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("laurel", 40, 18, [](Drawing& d) {
        for (double side : {-1.0, 1.0})
            for (int leaf = 0; leaf < 6; ++leaf) {
                double angle = 0.1 + leaf * 0.46;
                Vec3 at{20 + side * (2 + std::sin(angle) * 15), 16 - (1 - std::cos(angle)) * 7.5, 0};
                d.capsule(at, at + Vec3{side * 2.4, -3.4, 0}, 1.5, 0.6, {BRASS, 0.14, 0.7});
            }
    });
});
} // namespace
