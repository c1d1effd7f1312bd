// Threads of mycelium over a tile, and the mushroom that grows out of them.
#include "art/Album.h"
#include <cmath>

namespace {
constexpr int TILE = 24;
constexpr double TURN = 6.2832;

// Threads that spread from the middle to all edges.
void threads(Drawing& d, int look) {
    for (int arm = 0; arm < 6; ++arm) {
        // The arms start a sixth of a turn apart, each shifted by its own grain so that they don't
        // look regular.
        double angle = TURN * (arm + 0.6 * grain(arm, look, 1)) / 6;
        Vec3 at{12 + 2 * grain(look, arm, 2), 12 + 2 * grain(look, arm, 3), 1};
        for (int piece = 0; piece < 5; ++piece) {
            // The turn adds to the angle of the piece before, so the thread winds. Five pieces of
            // 3 pixels make 15, enough to get from near the middle to an edge 12 pixels away.
            angle += (grain(arm * 7 + piece, look, 4) - 0.5) * 1.3;
            Vec3 next = at + Vec3{std::cos(angle) * 3, std::sin(angle) * 3, 0};
            d.capsule(at, next, 0.75, 0.6, {MUSHROOM, 0.16, 0, true});
            if (piece == 2) {
                // The third piece bears a twig, one radian to one side on odd arms and to the
                // other on even arms.
                double aside = angle + (arm % 2 ? 1 : -1);
                d.capsule(next, next + Vec3{std::cos(aside) * 3.4, std::sin(aside) * 3.4, 0}, 0.6, 0.5,
                          {MUSHROOM, 0.02, 0, true});
            }
            at = next;
        }
        d.ball(at, {1.3, 1.3, 1}, {MUSHROOM, 0.3, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    album.sheet("myzel", TILE, TILE).animation("default", 4).draw([](Drawing& d, double t) {
        // The frames are four different patterns, not a movement: t = 0.75 gives look 3.
        // MyzelOverlay picks one and stays with it.
        threads(d, int(t * 4 + 0.5));
    });
    // The mushroom stands on the lower edge of its picture.
    album.picture("mushroom", 14, 12, [](Drawing& d) {
        d.capsule({7, 7, 0}, {7, 11, 0}, 1.5, 1.9, {BONE, 0.06, 0.3});
        // Flattens the cap just below its middle; the limit is lifted again for later shapes.
        d.bottom = 7.2;
        d.ball({7, 6.8, 3}, {5.4, 5, 3}, {MUSHROOM, 0.12, 0.7});
        d.bottom = 1e9;
        for (auto [x, y] : {std::pair{4, 4}, {8, 3}, {9, 5}}) d.dot(x, y, BONE, 7);
    });
    album.sheet("puff", 16, 16).animation("default", 10, 12, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return; // the last frame is empty
        for (int spore = 0; spore < 9; ++spore) {
            // The root makes the spores burst out and then slow down: after a quarter of the time
            // they are already halfway. Meanwhile they rise by 3 pixels and shrink.
            double angle = TURN * grain(spore, 1, 5),
                   far = 7 * std::sqrt(t) * (0.4 + 0.6 * grain(spore, 2, 5));
            d.ball({8 + std::cos(angle) * far, 9 + std::sin(angle) * far - 3 * t, 0},
                   {1.4 * (1 - t) + 0.4, 1.4 * (1 - t) + 0.4, 1}, {MUSHROOM, 0.3 - 0.2 * t, 0, true});
        }
    });
});
} // namespace
