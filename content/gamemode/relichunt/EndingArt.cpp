// Pictures of how a run ended: the Kolv below the relic, or cracked and smoking.
#include "art/Album.h"
#include "content/effects/PuffArt.h"
#include "content/kolv/SignArt.h"

namespace {
constexpr int WIDTH = 200, HEIGHT = 58, GROUND = 52, MIDDLE = WIDTH / 2, RADIUS = 24;

// Whether a pixel belongs to the Kolv. `land` leaves these pixels out, as it would cover the Kolv.
bool isBase(int x, int y) {
    int away = std::abs(x - MIDDLE);
    return std::hypot(away, y - GROUND) < RADIUS + 1.5 || (away < RADIUS + 5 && y > GROUND - 5);
}

// The land around the Kolv, which fades to both sides. `above` draws what is in the air.
void land(Drawing& d, int moss, const std::function<Pixel(int x, int y)>& above) {
    d.fill([&](int x, int y) -> Pixel {
        double share = 1 - std::abs(x + 0.5 - MIDDLE) / MIDDLE; // 0 at both ends, 1 in the middle
        if (isBase(x, y) || share * 5 + weave(x, y) < 0.5) return {};
        double blade = grain(x, 0, 31) > 0.72 ? 1 + grain(x, 1, 31) * 2.4 : 0;
        if (y >= GROUND - blade && y < GROUND + 2) return pixel(MOSS, moss - (y > GROUND));
        if (y >= GROUND) {
            double light = (HEIGHT - y) / 6.0 + (noise(x / 5.0, y / 2.0, 32) - 0.5) * 0.8 + weave(x, y) * 0.6;
            return light > 0.3 ? pixel(EARTH, 1 + int(std::min(light, 1.0) * 3)) : Pixel{};
        }
        return above(x, y);
    });
}

// The picture of a win. The relic itself is added by the scene; here are the rays of light behind it.
void won(Drawing& d) {
    signDome(d, MIDDLE, GROUND, RADIUS);
    land(d, 5, [](int x, int y) {
        double u = x + 0.5 - MIDDLE, v = (y + 0.5 - 14) * 1.5, far = std::hypot(u, v) / 78;
        double ray = 0.5 + 0.5 * std::cos(std::atan2(v, u) * 14);
        double light = (0.25 + 0.75 * ray) * (1 - far) + std::max(0.0, 0.4 - far) * 1.1 + weave(x, y) * 0.22;
        return light > 0.42 ? pixel(RELIC, light > 0.95 ? 4 : light > 0.68 ? 3 : 2) : Pixel{};
    });
}

void lost(Drawing& d) {
    signDome(d, MIDDLE, GROUND, RADIUS, false);
    constexpr Vec3 CRACK[] = {{92, 29}, {96, 35}, {91, 39}, {97, 45}, {94, 49}};
    for (size_t i = 0; i + 1 < std::size(CRACK); ++i)
        d.capsule(CRACK[i] + Vec3{0, 0, 40}, CRACK[i + 1] + Vec3{0, 0, 40}, 0.7, 0.7, {RUBBER, -0.4});
    const double shards[][3] = {{62, 48, 4}, {70, 50, 2.6}, {134, 49, 3.6}, {143, 50, 2.4}};
    for (auto& [x, y, size] : shards)
        d.slab({{x - size, y + 2}, {x - size * 0.3, y - size}, {x + size, y + 1}}, 2, 0.8, {DOME, -0.1, 0.3},
               {-0.4, -0.3, 1});
    std::vector<Lobe> smoke; // drifts with the wind
    for (int i = 0; i < 26; ++i) {
        double way = i / 25.0, wide = 2.5 + way * 9;
        smoke.push_back({93 + way * 74 + (grain(i, 1, 71) - 0.5) * wide,
                         27 - std::sqrt(way) * 19 + (grain(i, 2, 71) - 0.5) * wide,
                         wide * (0.5 + grain(i, 3, 71) * 0.3)});
    }
    land(d, 3, [&](int x, int y) {
        return smokeAt(smoke, x + 0.5, y + 0.5, 0.2 + std::max(0, x - 100) / 110.0, 72, 1);
    });
}

const Recipe RECIPE([](Album& album) {
    album.picture("won", WIDTH, HEIGHT, won);
    album.picture("lost", WIDTH, HEIGHT, lost);
});
} // namespace
