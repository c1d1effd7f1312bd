// Helpers for the icons of upgrades. Icons are stored at twice the size in which they are painted. The
// statistics after a run choose an icon's frame by its stored width: 72 pixels for weapons and gadgets, 44
// for upgrades, and 46 for supplements.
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

// A Kolv has the same picture in the upgrade tree, in the hall and on reward cards.
inline void kolvIcon(Album& album, const std::string& id, const Paint& paint) {
    icon(album, id, ROOT, paint);
    album.picture("loadout_" + id, ROOT, ROOT, paint);
}

// Icons for several levels of one upgrade, with a light at the lower edge for each level. Their names end
// with numbers from `first` on: "chainsaw2", "chainsaw3".
inline void steps(Album& album, const std::string& name, int count,
                  const std::function<void(Drawing& d, int step)>& paint, int first = 1) {
    for (int step = 1; step <= count; ++step)
        icon(album, name + std::to_string(first + step - 1), SMALL, [=](Drawing& d) {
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

// A monster's face: horns, two eyes, teeth.
inline void fiend(Drawing& d, Vec3 at, double size) {
    for (double side : {-1.0, 1.0})
        d.capsule({at.x + side * size * 0.6, at.y - size * 0.5, at.z},
                  {at.x + side * size * 1.15, at.y - size * 1.25, at.z}, size * 0.3, 0.5, {BONE, 0.1, 0.4});
    d.ball(at, {size, size * 0.88, size * 0.7}, {HIDE, 0.02, 0.3});
    for (double side : {-1.0, 1.0})
        glow(d, {at.x + side * size * 0.4, at.y - size * 0.12, at.z + size},
             {at.x + side * size * 0.42, at.y - size * 0.1, at.z + size}, size * 0.19, FIRE, 0.2);
    for (int tooth = -1; tooth <= 1; ++tooth) d.dot(int(at.x + tooth * 2), int(at.y + size * 0.5), BONE, 7);
}

inline void dome(Drawing& d, double x, double ground, double radius, Material material, double bright = 0) {
    d.bottom = ground;
    d.ball({x, ground, 0}, {radius, radius * 1.08, radius * 0.7}, {material, bright - 0.06, 0.5});
    d.bottom = 1e9;
    d.capsule({x - radius, ground, radius}, {x + radius, ground, radius}, radius * 0.16, radius * 0.16,
              {TRIM, 0.04, 0.4});
}

inline void bolt(Drawing& d, Vec3 at, double size) {
    Vec3 last = at;
    for (auto [x, y] : {std::pair{-1.6, 3.0}, {0.9, 3.4}, {-0.8, 6.6}}) {
        Vec3 next = at + Vec3{x * size, y * size, 0};
        glow(d, last, next, 0.9 * size, LAMP, 0.26);
        last = next;
    }
}
