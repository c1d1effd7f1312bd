// The sword: six different blades, their carriage, and the chain that pulls them back. Everything points up.
// A blade's hilt is ten pixels above the lower edge.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int WIDTH = 40, HEIGHT = 72;
constexpr double MIDDLE = WIDTH / 2.0, HILT_Y = 62;

// The blades: knife, sword, needle, broad sword, cleaver and lance.
struct Blade {
    // Heights of both ends above the hilt; half the widths of the blade and of its guard.
    double tip, foot, half, guard;
};
// The index is the blade's number in steel(), in GAUGES and in the animation names, so the order
// must stay the same. HILT_Y limits the heights: the lance's tip lies at y 62 - 56 = 6.
constexpr Blade BLADES[] = {{29, 3, 3.4, 5}, {37, 3, 4.4, 7}, {46, 4, 3.4, 6},
                            {45, 4, 6, 8},   {51, 4, 7.4, 9}, {56, 10, 3.6, 5}};
// Width and height in pixels of the "filling" picture for each blade.
constexpr int GAUGES[][2] = {{3, 24}, {3, 32}, {5, 41}, {5, 41}, {5, 47}, {5, 42}};

// Turns a place relative to the hilt into one in the picture, where y grows downward: at(0, 29),
// the knife's tip, is {20, 33}.
Vec3 at(double x, double up, double z = 0) { return {MIDDLE + x, HILT_Y - up, z}; }

// The two sides of the blade, which are lit differently.
void steel(Drawing& d, int number, double bright) {
    const Blade& b = BLADES[number];
    Ink ink{STEEL, 0.04 + bright, 0.7};
    // The outline starts on the centre line at the foot and goes up to the tip, so `edge` must
    // lead from the tip back down to the foot. The left half is 0.16 brighter than the right,
    // which makes the ridge visible.
    auto cheek = [&](double side, const std::vector<Vec3>& edge) {
        std::vector<Vec3> corners{at(0, b.foot), at(0, b.tip)};
        corners.insert(corners.end(), edge.begin(), edge.end());
        d.slab(corners, 2, 1, {ink.material, ink.bright + (side < 0 ? 0.08 : -0.08), ink.gloss},
               {side * 0.5, -0.2, 1});
    };
    for (double side : {-1.0, 1.0}) {
        // Carries the sign of the side, so one list of points serves both halves; only the knife
        // needs two lists.
        double h = side * b.half;
        switch (number) {
        case 0: // one sharp edge and one straight one
            // The left edge reaches the full 3.4 pixels at the foot, the straight right one just
            // 0.7 of that, about 2.4.
            cheek(side, side < 0 ? std::vector{at(h * 0.5, b.tip - 2), at(h, b.tip - 12), at(h, b.foot)}
                                 : std::vector{at(h * 0.7, b.tip - 8), at(h * 0.7, b.foot)});
            break;
        case 2: cheek(side, {at(h * 0.4, b.tip * 0.6), at(h, b.foot + 4), at(h, b.foot)}); break;
        case 3: cheek(side, {at(h * 0.8, b.tip - 9), at(h, b.tip * 0.55), at(h * 0.7, b.foot)}); break;
        case 4: // a cleaver, which is widest at its end
            cheek(side, {at(h * 0.55, b.tip + 1.5), at(h * 1.1, b.tip - 7), at(h * 0.8, b.foot)});
            break;
        case 5: // a lance: a leaf-shaped blade on a shaft
            // The leaf is widest 22 below the tip, at 1.3 * 3.6 = 4.7 pixels from the middle. From
            // 28 below the tip down to the foot, the shaft keeps 1.6.
            cheek(side, {at(h * 0.9, b.tip - 12), at(h * 1.3, b.tip - 22), at(h * 0.45, b.tip - 28),
                         at(h * 0.45, b.foot)});
            break;
        // The sword, number 1, is drawn here.
        default: cheek(side, {at(h * 0.9, b.tip - 8), at(h, b.foot)});
        }
    }
}

// The blade. `heat` from 0 to 1 says how much of it glows, from the hilt upward.
void blade(Drawing& d, int number, double bright, double heat, bool glows) {
    const Blade& b = BLADES[number];
    steel(d, number, bright);
    if (number == 4) d.ball(at(3.4, b.tip - 7, 6), {1.8, 1.8, 1}, {RUBBER, -0.2}); // a hole
    if (glows) {
        // Even at full heat the glow ends 4 pixels below the tip. For the knife, heat 0.5 gives 3
        // + 22 * 0.5 = 14 and heat 1 gives 25.
        double top = b.foot + (b.tip - b.foot - 4) * heat;
        d.capsule(at(0, b.foot + 1, 6), at(0, top, 6), 1.1, 0.7, {FIRE, 0.12, 0, true});
        // The bright front marks how far the glow has come, so it goes once the glow is complete.
        if (heat < 1) d.ball(at(0, top, 8), {b.half * 0.8, 3, 1}, {FIRE, 0.28, 0, true});
    }
    d.capsule(at(-b.guard, b.foot, 8), at(b.guard, b.foot, 8), 1.5, 1.5, {BRASS, 0.04, 0.5});
    d.capsule(at(0, -6, 4), at(0, b.foot, 4), 2, 2.2, {CLOTH, -0.05, 0.2});
}

// The carriage, which holds the hilt. Higher levels have a wider shield.
void carriage(Drawing& d, int level, double t) {
    // Half the shield's width is 9, 14, 19 or 24 for levels 0 to 3. The widest spans x 8 to 56 of
    // the 64 pixels, so another level would hardly fit.
    double x = d.width / 2.0, half = 9 + level * 5;
    for (double side : {-1.0, 1.0}) {
        d.ball({x + side * (half - 2), 21, 4}, {3.2, 3.2, 2}, {STEEL, -0.1, 0.4});
        d.slab({{x + side * 3, 8},
                {x + side * (half - 2), 11.0 - level},
                {x + side * half, 18},
                {x + side * 3, 20}},
               3, 1.6, {level > 1 ? DOME : PLATE, 0, 0.5}, {side * 0.4, -0.3, 1});
        // The rim starts at level 1. Only that of level 3 changes with `t`; a whole sine wave per
        // run lets its pulse repeat without a jump.
        if (level > 0)
            d.capsule({x + side * 4, 9, 6}, {x + side * (half - 1), 11.5 - level, 6}, 1.3, 1.3,
                      level == 3 ? Ink{ENERGY, 0.1 + 0.1 * std::sin(t * TURN), 0, true}
                                 : Ink{BRASS, 0.04, 0.5});
    }
    d.capsule({x - 5, 17, 8}, {x + 5, 17, 8}, 2, 2, {TRIM, 0.02, 0.4});
    d.ball({x, 17, 11}, {1.6, 1.6, 1}, {FIRE, 0.1, 0, true});
}

void rays(Drawing& d, Vec3 middle, double size, double t, int count, Material light) {
    d.outlined = false;
    for (int i = 0; i < count; ++i) {
        // The share of `i % 3` makes the gaps uneven. Both ends move outward, the inner one
        // faster: a ray is 0.35 of `size` long at first and 0.2 at the end, while it also gets
        // thinner.
        double angle = (i + 0.3 * (i % 3)) * TURN / count, from = size * t * 0.8,
               to = size * (0.35 + t * 0.65);
        d.capsule(middle + Vec3{std::cos(angle) * from, std::sin(angle) * from, 0},
                  middle + Vec3{std::cos(angle) * to, std::sin(angle) * to, 0}, 1.6 * (1 - t), 0.4,
                  {light, 0.22, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("blade", WIDTH, HEIGHT);
    for (int i = 0; i < 6; ++i) {
        // `heat` is a function of the animation's time and also decides whether the blade glows at
        // all, so "on" begins without any glow. "charged" begins with 0.3 of the glow and ends
        // with all of it.
        auto pose = [&](const char* name, int count, Play play, double bright, auto heat) {
            sheet.animation(name + ("_" + std::to_string(i)), count, 18, play)
                .draw([=](Drawing& d, double t) { blade(d, i, bright, heat(t), heat(t) > 0); });
        };
        pose("init", 1, Loop, -0.06, [](double) { return 0.0; });
        pose("off", 1, Loop, -0.06, [](double) { return 0.0; });
        pose("on", 7, Once, 0.02, [](double t) { return t; });
        pose("cooldown", 1, Loop, -0.1, [](double) { return 0.0; });
        pose("charged", 5, Once, 0.08, [](double t) { return 0.3 + t * 0.7; });
        album.picture("filling" + std::to_string(i), GAUGES[i][0], GAUGES[i][1], [](Drawing& d) {
            d.fill([&](int x, int y) {
                // The first test that fits wins, so the left column keeps its shade in the top two
                // rows too. With a width of 3, a single column is left for shade 6.
                return pixel(FIRE, x == 0 ? 4 : y < 2 ? 7 : x == d.width - 1 ? 5 : 6);
            });
        });
    }
    auto& base = album.sheet("base", 64, 28);
    // Only level 3 has a part that moves, so one frame is enough for the others.
    for (int level = 0; level < 4; ++level)
        base.animation(std::to_string(level), level == 3 ? 6 : 1, 10).draw([=](Drawing& d, double t) {
            carriage(d, level, t);
        });

    album.sheet("base_effect", 48, 32)
        .animation("empty", 1)
        .draw([](Drawing&, double) {})
        .animation("networkImpact", 6, 24, Once)
        .draw([](Drawing& d, double t) {
            // These effects draw nothing once `t` reaches 1, so a sprite that stops at the end
            // leaves nothing on the screen.
            if (t < 1) rays(d, {24, 20, 0}, 16, t, 7, LAMP);
        })
        .animation("retracted", 5, 20, Once)
        .draw([](Drawing& d, double t) {
            if (t < 1) d.ring({24, 22, 0}, {7 + t * 14, 3 + t * 4}, 1.5 * (1 - t), {LAMP, 0.1, 0, true});
        })
        .animation("reflect", 7, 24, Once)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            if (t >= 1) return;
            // As y points down, the angles from half a turn to a whole one are the upper half of
            // the ring. Its centre is 2 pixels above the lower edge, so the other half would be
            // cut off.
            d.ring({24, 30, 0}, {12 + t * 10, 12 + t * 14}, 2.4 * (1 - t), {ENERGY, 0.2, 0, true}, TURN / 2,
                   TURN);
            rays(d, {24, 20, 2}, 12, t, 5, ENERGY);
        });
    album.sheet("impact", 36, 36).animation("hit", 6, 24, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        rays(d, {18, 18, 0}, 17, t, 8, LAMP);
        // The flash shrinks from 6 pixels to 2 and is gone well before the rays.
        if (t < 0.4) d.ball({18, 18, 4}, {6 - t * 10, 6 - t * 10, 1}, {LAMP, 0.3, 0, true});
    });

    album.sheet("fins", 12, 18).grid(3, 1, [](Drawing& d, int stage, int) { // barbs that point backward
        // The reach is 5, 7 or 9 pixels from x 9, so the last stage already touches the left edge
        // of the picture.
        double reach = 5 + stage * 2, length = 7 + stage * 2.5;
        d.slab({{9, 9 - length / 2},
                {10, 9 + length * 0.2},
                {9 - reach, 9 + length / 2},
                {8.4 - reach, 9 + length / 4}},
               1, 0.8, {stage == 2 ? BRASS : STEEL, 0.08, 0.7}, {-0.5, -0.3, 1});
    });
    album.sheet("bombtip", 14, 14).grid(2, 1, [](Drawing& d, int level, int) {
        // Sizes are 3.4 and 4.8. The larger bomb ends at y 7.4 + 4.8 * 1.15 = 12.9 of 14, so it
        // can't grow much more.
        double size = 3.4 + level * 1.4;
        d.ball({7, 7.4, 2}, {size, size * 1.15, size}, {BLAST, 0, 0.6});
        d.ball({7, 7.4 - size, 6}, {1.3, 1.3, 1}, {FIRE, 0.25, 0, true});
        if (level) d.capsule({3, 8, 6}, {11, 8, 6}, 1, 1, {TRIM, 0.1, 0.4});
    });
    // A piece of the chain, which is repeated along its line.
    album.picture("trail", 8, 14, [](Drawing& d) {
        d.ring({4, 7, 2}, {2.6, 2.4}, 1, {STEEL, 0.06, 0.6});
        // This bar and the next one stick out over the left and right edges, so that repeated
        // pieces join without a gap.
        d.capsule({-1, 7, 0}, {1, 7, 0}, 1.1, 1.1, {STEEL, -0.1, 0.4});
        d.capsule({7, 7, 0}, {9, 7, 0}, 1.1, 1.1, {STEEL, -0.1, 0.4});
    });
    album.picture("ember", 3, 3, [](Drawing& d) { d.stamp(0, 0, FIRE, {".6.", "676", ".6."}); });

    // The same size as the "blade" sheet, so at() fits both and the sparks can lie exactly over a
    // blade.
    auto& sparks = album.sheet("sparks", WIDTH, HEIGHT);
    sparks.animation("none", 1).draw([](Drawing&, double) {});
    auto flash = [&](const std::string& name, int count, int seed, int forks, double reach) {
        sparks.animation(name, count, 18, Once).draw([=](Drawing& d, double t) {
            d.outlined = false;
            if (t >= 1) return;
            // Goes into grain(), so that the bolts get a new shape from one step to the next.
            int step = int(t * count);
            for (int fork = 0; fork < forks; ++fork) {
                Vec3 last = at((grain(fork, step, seed) - 0.5) * 6, 4 + grain(step, fork, seed) * 26);
                for (int link = 1; link < 5; ++link) {
                    // A link climbs 2.5 + reach / 4 pixels: with a reach of 11 that is 5.25, or 21
                    // for the four links of a fork.
                    Vec3 next = last + Vec3{(grain(link + step * 7, fork, seed + 1) - 0.5) * reach,
                                            -2.5 - reach * 0.25, 0};
                    d.capsule(last, next, 0.7, 0.6, {ENERGY, 0.24, 0, true});
                    last = next;
                }
            }
        });
    };
    for (int i = 1; i <= 3; ++i) flash("idle_" + std::to_string(i), 14, 60 + i, 1, 4);
    // SwordWeapon::slice() builds these names from a random number from 0 to 2, so names and count
    // must fit it.
    for (int i = 0; i < 3; ++i) flash("spark_" + std::to_string(i), 6, 70 + i, 4, 11);
    album.sheet("javelin_charge", WIDTH, HEIGHT).animation("charged", 6, 16).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (double side : {-1.0, 1.0})
            for (int i = 0; i < 5; ++i) {
                // The dashes are a fifth of the way apart and move by a fifth per run. At the end
                // each is where the next one began, so the loop shows no jump.
                double up = std::fmod(i / 5.0 + t / 5, 1) * 46;
                d.capsule(at(side * (11 - up * 0.12), up), at(side * (8 - up * 0.12), up + 7), 1, 0.4,
                          {FIRE, 0.2, 0, true});
            }
    });
    album.sheet("pieces", 48, 32).animation("disintegrate", 9, 14, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        for (int i = 0; i < 6; ++i) {
            // grain() gets the piece's number but not the time, so a piece keeps to one path. `t *
            // t` makes it fall faster and faster; `side` moves only some corners, which twists it.
            double x = 10 + i * 5.6, drop = t * t * (8 + grain(i, 1, 80) * 14),
                   side = (grain(i, 2, 80) - 0.5) * 14 * t;
            d.slab({{x - 3, 13 + drop + side},
                    {x + 3, 14 + drop - side * 0.3},
                    {x + 2, 19 + drop},
                    {x - 2, 18 + drop + side}},
                   i, 0.8, {STEEL, 0.1 - t * 0.2, 0.6}, {-0.2, -0.3, 1});
        }
    });
    album.sheet("dust", 40, 24).animation("burst", 7, 16, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int i = 0; i < 5 && t < 1; ++i) {
            double size = (5 - i * 0.5) * (1 - t);
            // Later puffs are smaller and fly farther. The fifth would reach x 6 + 34 = 40, the
            // edge of the picture, but has shrunk to nothing by then.
            d.ball({6 + t * (10 + i * 6), 20 - i * 2.2 * t, 0}, {size, size, size}, {SMOKE, 0.1});
        }
    });
});
} // namespace
