// Icons of supplements, which power cores turn into. Each shows a Kolv and what it gains.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Every supplement icon is one pixel larger than SMALL, so the coordinates below are laid out for
// that size.
constexpr int SIZE = SMALL + 1;
constexpr double MIDDLE = 11.5, GROUND = 18;

// The lambda captures by copy because sign is only a reference, often to a temporary that ends
// with the caller's statement.
void supplement(Album& album, const std::string& name, const Paint& sign) {
    icon(album, name, SIZE, [=](Drawing& d) { sign(d); });
}
void kolv(Drawing& d, double x = MIDDLE, double radius = 7) {
    dome(d, x, GROUND, radius, DOME, 0.03);
    for (double side : {-1.0, 1.0})
        glow(d, {x + side * radius * 0.36, GROUND - radius * 0.42, radius + 2},
             {x + side * radius * 0.36, GROUND - radius * 0.3, radius + 2}, radius * 0.15, WINDOW);
}
void chair(Drawing& d, double x) {
    d.capsule({x - 2.4, 17, 14}, {x - 2.4, 21, 14}, 0.9, 0.9, {TRIM, 0.1, 0.4});
    d.capsule({x - 2.4, 21, 14}, {x + 1.8, 21, 14}, 0.9, 0.9, {TRIM, 0.1, 0.4});
}

const Recipe RECIPE([](Album& album) {
    supplement(album, "kolvsecondlife", [](Drawing& d) {
        dome(d, 15.5, GROUND - 4, 6, SMOKE, 0.12);
        kolv(d, 8.5, 6.6);
        // The ends are only 0.1 apart, so each glow comes out as a round spot, not a line.
        for (double x : {18.0, 20.5}) glow(d, {x, 4.0, 9}, {x, 4.1, 9}, 0.8, LAMP, 0.2);
    });
    supplement(album, "kolvthorns", [](Drawing& d) {
        kolv(d, MIDDLE, 6);
        for (int spark = 0; spark < 5; ++spark) {
            // The five angles run from 1.06 to 1.94 pi, evenly about 1.5 pi, which is straight up
            // because y grows downwards.
            double angle = std::numbers::pi * (1.06 + spark * 0.22);
            Vec3 out{std::cos(angle), std::sin(angle), 0}, foot = Vec3{MIDDLE, GROUND, 12} + out * 7.6;
            // Each spark bends sideways halfway. The middle one goes from (11.5, 10.4) to (10.3,
            // 8.6), and the next line takes it back to (11.5, 6.8).
            glow(d, foot, foot + out * 1.8 + Vec3{out.y, -out.x, 0} * 1.2, 0.7, ENERGY, 0.25);
            glow(d, foot + out * 1.8 + Vec3{out.y, -out.x, 0} * 1.2, foot + out * 3.6, 0.6, LAMP, 0.28);
        }
    });
    supplement(album, "kolvplating", [](Drawing& d) {
        dome(d, MIDDLE, GROUND, 9, STEEL, 0.06);
        // Cuts the seams off one pixel above the ground. The limit belongs to the drawing, so it
        // is lifted again before the rivets.
        d.bottom = GROUND - 1;
        for (double side : {-1.0, 1.0})
            d.ring({MIDDLE, GROUND, 10}, {9 * 0.42, 9.2}, 0.5, {STEEL, -0.3},
                   side < 0 ? std::numbers::pi : 1.5 * std::numbers::pi,
                   side < 0 ? 1.5 * std::numbers::pi : TURN);
        d.bottom = 1e9;
        // Only the first pair names its type, since the compiler can't deduce one from bare
        // braces. The points mirror each other about MIDDLE, as 4.6 and 18.4 do.
        for (auto [x, y] :
             {std::pair{4.6, 15.0}, {6.6, 11.6}, {11.5, 10.8}, {16.4, 11.6}, {18.4, 15.0}, {11.5, 15.2}})
            d.ball({x, y, 14}, {1.2, 1.2, 1}, {BRASS, 0.18, 0.5});
    });
    supplement(album, "kolvselfheal", [](Drawing& d) {
        kolv(d, MIDDLE, 8.4);
        d.slab({{6, 7}, {16, 5}, {17, 11}, {7, 13}}, 14, 1, {BONE, 0.12, 0.2}, {-0.1, -0.2, 1});
        glow(d, {11.5, 6.9, 17}, {11.6, 11, 17}, 0.8, DANGER, 0.16),
            glow(d, {9.4, 9.2, 17}, {13.6, 8.7, 17}, 0.8, DANGER, 0.16);
    });
    supplement(album, "kolvsandguard", [](Drawing& d) {
        // kolv() always stands on GROUND, so this raised dome and its windows are placed by hand,
        // in nearly the proportions kolv() uses.
        dome(d, MIDDLE, 13, 6.4, DOME, 0.03);
        for (double side : {-1.0, 1.0})
            glow(d, {MIDDLE + side * 2.3, 10.4, 9}, {MIDDLE + side * 2.3, 11, 9}, 0.9, WINDOW);
        d.ball({5.5, 19, 8}, {5, 3.4, 3}, {SAND, 0, 0.3}), d.ball({17.5, 19, 8}, {5, 3.4, 3}, {SAND, 0, 0.3});
        d.ball({MIDDLE, 18.4, 10}, {6, 4, 3}, {SAND, 0.08, 0.3});
    });
    supplement(album, "kolvsecondseat", [](Drawing& d) {
        dome(d, MIDDLE, 13, 8, DOME, 0.03);
        chair(d, 7), chair(d, 17.4);
    });
    supplement(album, "kolvtwinweapon", [](Drawing& d) {
        for (double side : {-1.0, 1.0}) {
            d.capsule({MIDDLE + side * 3, 10, 0}, {MIDDLE + side * 6, 3, 0}, 1.7, 1.3, {STEEL, 0.08, 0.5});
            glow(d, {MIDDLE + side * 6.3, 2.3, 3}, {MIDDLE + side * 6.4, 2.2, 3}, 1.1, ENERGY, 0.25);
        }
        kolv(d);
    });
});
} // namespace
