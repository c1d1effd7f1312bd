// One sign for each upgrade. They are stored twice enlarged: the tree tells roots, upgrades and supplements
// apart by their width of 72, 44 and 46.
#pragma once
#include "art/Album.h"
#include <numbers>

inline constexpr double TURN = 2 * std::numbers::pi;
inline constexpr int SMALL = 22, ROOT = 36;

using Paint = std::function<void(Drawing& d)>;

inline void icon(Album& album, const std::string& name, int size, const Paint& paint) {
    album.sheet(name, size, size).enlarged(2).animation("default", 1).draw([=](Drawing& d, double) {
        paint(d);
    });
}

// The same sign in several strengths, told by lights along its foot.
inline void steps(Album& album, const std::string& name, int count,
           const std::function<void(Drawing& d, int step)>& paint) {
    for (int step = 1; step <= count; ++step)
        icon(album, name + std::to_string(step), SMALL, [=](Drawing& d) {
            paint(d, step);
            int left = SMALL / 2 - (step * 3 - 1) / 2;
            for (int i = 0; i < step; ++i)
                for (int y = 20; y < 22; ++y)
                    d.dot(left + i * 3, y, LAMP, 7), d.dot(left + i * 3 + 1, y, LAMP, 5);
        });
}

inline void glow(Drawing& d, Vec3 from, Vec3 to, double radius, Material material, double bright = 0.15) {
    d.capsule(from, to, radius, radius, {material, bright, 0, true});
}

inline void arrow(Drawing& d, Vec3 tip, Vec3 way, Material material) {
    Vec3 side{-way.y, way.x, 0};
    d.capsule(tip, tip - way * 3.4 + side * 3.4, 0.7, 0.7, {material, 0.2, 0, true});
    d.capsule(tip, tip - way * 3.4 - side * 3.4, 0.7, 0.7, {material, 0.2, 0, true});
}
