// What every base sheds: the shards of its armour, and the mark a blow leaves on it.
#include "art/Album.h"
#include <cmath>

namespace {
const Recipe RECIPE([](Album& album) {
    album.sheet("shard", 16, 16).animation("default", 8).draw([](Drawing& d, double t) {
        int kind = int(t * 8 + 0.5);
        std::vector<Vec3> corners;
        for (int i = 0; i < 4 + kind % 2; ++i) {
            double angle = (i + grain(kind, i, 1) * 0.6) * 6.283 / (4 + kind % 2),
                   far = 3.8 + grain(kind, i, 2) * 3.2;
            corners.push_back({8 + std::cos(angle) * far, 8 + std::sin(angle) * far * 0.8});
        }
        Material stuff = kind % 4 == 3 ? TRIM : kind % 4 == 1 ? PLATE : DOME;
        d.slab(corners, 2, 1.5, {stuff, -0.1 + grain(kind, 9, 3) * 0.12, 0.3},
               {grain(kind, 7, 4) - 0.6, -0.3, 1});
    });
    // A mask: the more it covers, the more of the cracks below it is seen.
    album.picture("crack_mark", 64, 64, [](Drawing& d) {
        d.fill([](int x, int y) {
            double u = x + 0.5 - 32, v = y + 0.5 - 32, angle = std::atan2(v, u);
            double edge = 20 + noise(angle * 3 + 10, 1, 6) * 11;
            double cover = 1.25 - std::hypot(u, v) / edge;
            return cover <= 0 ? Pixel{} : pixel(TEXT, 7, int(std::min(1.0, cover * 1.6) * 255));
        });
    });
});
} // namespace
