// The way between two places: here what one sees of an arrival.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
// A ring runs outward and thins, motes are drawn inward to where somebody now stands.
const Recipe RECIPE([](Album& album) {
    album.sheet("teleport_effect", 64, 64).animation("default", 10, 20, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        d.outlined = false;
        double reach = 6 + 22 * std::sqrt(t), thick = 2.6 * (1 - t);
        if (thick > 0.3) d.ring({32, 32, 0}, {reach, reach, 1}, thick, {PORTAL, 0.3 - t * 0.2, 0, true});
        if (t < 0.45) d.ball({32, 32, 1}, {11 - t * 22, 13 - t * 20, 2}, {PORTAL, 0.34, 0, true});
        for (int mote = 0; mote < 9; ++mote) {
            double angle = mote * 2 * std::numbers::pi / 9 + grain(mote, 1, 7);
            double far = (26 + grain(mote, 2, 7) * 4) * (1 - t), size = 1.5 * std::sin(t * std::numbers::pi);
            if (size > 0.4)
                d.ball({32 + std::cos(angle) * far, 32 + std::sin(angle) * far, 2}, {size, size, 1},
                       {PORTAL, 0.26, 0, true});
        }
    });
});
} // namespace
