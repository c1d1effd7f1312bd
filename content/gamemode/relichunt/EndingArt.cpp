// How a run ended, at a glance: the base under its relic, or what is left of it.
#include "art/Album.h"
#include "content/kolv/SignArt.h"
#include <cmath>

namespace {
constexpr int WIDTH = 200, HEIGHT = 58, GROUND = 52;

void ground(Drawing& d, double bright) {
    d.capsule({30, GROUND + 2, -6}, {170, GROUND + 2, -6}, 2, 2, {MOSS, bright, 0.2});
}

// Room for the stone itself, which turns above the dome.
void won(Drawing& d) {
    for (int i = 0; i < 14; ++i) {
        double angle = i * 0.4488 + 0.2, reach = i % 2 ? 30 : 44;
        Vec3 way{std::cos(angle), std::sin(angle) * 0.32, 0};
        d.capsule(Vec3{100, 14, -30} + way * 13, Vec3{100, 14, -30} + way * reach, 0.4, 1.6,
                  {RELIC, i % 2 ? -0.3 : -0.16, 0, true});
    }
    ground(d, 0.1);
    signDome(d, 100, GROUND, 24);
}

void lost(Drawing& d) {
    for (int i = 0; i < 6; ++i) // smoke that the wind takes along
        d.ball({94.0 + i * 7 + grain(i, 1, 71) * 4, 27.0 - i * 3.0, -20}, {4.0 + i * 0.9, 3.2 + i * 0.6, 3},
               {SMOKE, -0.12 - i * 0.03});
    ground(d, -0.12);
    signDome(d, 100, GROUND, 24, false);
    constexpr Vec3 CRACK[] = {{92, 29}, {96, 35}, {91, 39}, {97, 45}, {94, 49}};
    for (size_t i = 0; i + 1 < std::size(CRACK); ++i)
        d.capsule(CRACK[i] + Vec3{0, 0, 40}, CRACK[i + 1] + Vec3{0, 0, 40}, 0.7, 0.7, {RUBBER, -0.4});
    const double shards[][3] = {{62, 49, 4}, {70, 51, 2.6}, {134, 50, 3.6}, {143, 51, 2.4}};
    for (auto& [x, y, size] : shards)
        d.slab({{x - size, y + 2}, {x - size * 0.3, y - size}, {x + size, y + 1}}, 2, 0.8, {DOME, -0.1, 0.3},
               {-0.4, -0.3, 1});
}

const Recipe RECIPE([](Album& album) {
    album.picture("won", WIDTH, HEIGHT, won);
    album.picture("lost", WIDTH, HEIGHT, lost);
});
} // namespace
